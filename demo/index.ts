import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { createAids } from './aids.ts'
import type { Row } from './answers.ts'
import { createDemo, type Demo } from './demo.ts'

async function bodyOf(request: IncomingMessage): Promise<Row> {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part as Buffer)
  return parts.length ? (JSON.parse(Buffer.concat(parts).toString()) as Row) : {}
}

function addressOf(request: IncomingMessage) {
  const secure = 'encrypted' in request.socket || request.headers['x-forwarded-proto'] === 'https'
  return `${secure ? 'https' : 'http'}://${request.headers.host}`
}

function send(response: ServerResponse, content: unknown, type = 'application/json; charset=utf-8') {
  const ready = typeof content === 'string' || content instanceof Uint8Array
  response.setHeader('Content-Type', type)
  response.end(ready ? content : JSON.stringify(content))
}

function demoMiddleware(demoPassword: string | undefined): Connect.NextHandleFunction {
  const aids = createAids()
  const ids = new Set<unknown>()
  let demo: Demo | undefined

  async function serve(path: string, request: IncomingMessage, response: ServerResponse) {
    demo ??= createDemo({ demoPassword })
    const body = await bodyOf(request)
    if (path.startsWith('/demo/')) return send(response, aids.serve(path, body))
    // As the web server before a real one does.
    const { 'x-request-id': id } = request.headers
    if (id && ids.has(id)) return void response.writeHead(409).end()
    ids.add(id)

    if (request.method === 'POST') aids.note(path, body)
    const trouble = aids.troubleWith(path)
    if (trouble?.delay) await wait(trouble.delay)
    if (trouble?.cut === true) return void response.destroy()
    if (trouble?.status) response.statusCode = trouble.status
    if (trouble && 'answer' in trouble) return send(response, trouble.answer)

    if (request.method === 'POST') {
      const address = addressOf(request)
      // Browsers may repeat what bears no id: whoever forgets it on a save has saved twice.
      if (!id) demo.post(path, body, address)
      const answer = demo.post(path, body, address)
      return trouble?.cut ? void response.destroy() : send(response, answer)
    }
    const file = await demo.get(path)
    if (!file) response.statusCode = 404
    send(response, file?.content ?? '', file?.type)
  }

  return (request, response, next) => {
    const path = decodeURI((request.url ?? '/').replace(/\?.*/, ''))
    if (/^\/(directory|erp|demo)\//.test(path)) serve(path, request, response).catch(next)
    else next()
  }
}

function serveDemo({ middlewares, config }: ViteDevServer | PreviewServer) {
  middlewares.use(demoMiddleware(config.env.VITE_DEMO_PASSWORD as string | undefined))
}

/** Serves the directory service under /directory and the ERP under /erp, beside the app. */
export const demoServers = (): Plugin => ({
  name: 'demo-servers',
  configureServer: serveDemo,
  configurePreviewServer: serveDemo,
})
