import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Connect, type Plugin, type PreviewServer, type ViteDevServer } from 'vite'
import { createAids } from './aids.ts'
import type { Row } from './answers.ts'
import type * as servers from './demo.ts'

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

const folder = fileURLToPath(new URL('.', import.meta.url))

/**
 * Loaded with the first call, so that a fault in its data stops neither tests nor builds, and names its own file. All
 * modules come now: Vite loads none later.
 */
async function load(demoPassword?: string) {
  const { module } = await runnerImport<typeof servers>(folder + 'demo.ts')
  return module.createDemo({ demoPassword })
}

function demoMiddleware(demoOf: () => Promise<servers.Demo>): Connect.NextHandleFunction {
  const aids = createAids()
  const ids = new Set<unknown>()

  async function serve(path: string, request: IncomingMessage, response: ServerResponse) {
    const demo = await demoOf()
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

function serveDemo(server: ViteDevServer | PreviewServer) {
  const { middlewares, config } = server
  let demo: Promise<servers.Demo> | undefined
  middlewares.use(demoMiddleware(() => (demo ??= load(config.env.VITE_DEMO_PASSWORD as string | undefined))))
  // Who changes the demo while it runs finds it told anew.
  if ('watcher' in server)
    server.watcher.on('change', path => {
      if (path.startsWith(folder)) demo = undefined
    })
}

/** Serves the directory service under /directory and the ERP under /erp, beside the app. */
export const demoServers = (): Plugin => ({
  name: 'demo-servers',
  configureServer: serveDemo,
  configurePreviewServer: serveDemo,
})
