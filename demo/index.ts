import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import type { Row } from './answers.ts'
import { createDemo } from './demo.ts'

async function bodyOf(request: IncomingMessage): Promise<Row> {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part as Buffer)
  return parts.length ? (JSON.parse(Buffer.concat(parts).toString()) as Row) : {}
}

function addressOf(request: IncomingMessage) {
  const secure = 'encrypted' in request.socket || request.headers['x-forwarded-proto'] === 'https'
  return `${secure ? 'https' : 'http'}://${request.headers.host}`
}

function send(response: ServerResponse, type: string, content: string | Uint8Array, status = 200) {
  response.writeHead(status, { 'Content-Type': type }).end(content)
}

function demoMiddleware(demoPassword: string | undefined): Connect.NextHandleFunction {
  let post: ReturnType<typeof createDemo> | undefined
  return async (request, response, next) => {
    const path = new URL(request.url ?? '/', 'http://demo').pathname
    if (!/^\/(directory|erp)\//.test(path)) return next()
    try {
      post ??= createDemo({ demoPassword })
      const answer = post(path, await bodyOf(request), addressOf(request))
      send(response, 'application/json; charset=utf-8', JSON.stringify(answer))
    } catch (failure) {
      next(failure)
    }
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
