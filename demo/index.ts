import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Connect, type Plugin, type PreviewServer, type ViteDevServer } from 'vite'
import { createAids, type Trouble } from './aids.ts'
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

interface Given {
  content: unknown
  type?: string
  status?: number
  /** Whether the connection breaks before it comes. */
  cut?: Trouble['cut']
}

function send(response: ServerResponse, { content, type, status = 200 }: Given) {
  const ready = typeof content === 'string' || content instanceof Uint8Array
  response.writeHead(status, {
    'Content-Type': type ?? 'application/json; charset=utf-8',
    'X-Answers': 'kept',
  })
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
  /** What has been answered, by the ids of the calls. */
  const answers = new Map<unknown, Promise<Given>>()

  async function answerTo(path: string, request: IncomingMessage, body: Row): Promise<Given> {
    const demo = await demoOf()
    const isPost = request.method === 'POST'
    if (isPost) aids.note(path, body)
    const { delay, cut, status, ...trouble } = aids.troubleWith(path) ?? {}
    if (delay) await wait(delay)
    if (cut === true) return { cut, content: '' }
    if ('answer' in trouble) return { status, content: trouble.answer }

    if (isPost) {
      const address = addressOf(request)
      // Browsers may repeat what bears no id: whoever forgets it on a save has saved twice.
      if (!request.headers['x-request-id']) demo.post(path, body, address)
      return { cut, status, content: demo.post(path, body, address) }
    }
    return { status, ...((await demo.get(path)) ?? { status: 404, content: '' }) }
  }

  async function serve(path: string, request: IncomingMessage, response: ServerResponse) {
    const body = await bodyOf(request)
    if (path === '/demo/restart') (await demoOf()).restart()
    if (path.startsWith('/demo/')) return send(response, { content: aids.serve(path, body) })
    // As the web server before a real one does: whoever sends a call again gets the first answer.
    const { 'x-request-id': id } = request.headers
    const known = answers.get(id)
    const answer = known ?? answerTo(path, request, body)
    if (id) answers.set(id, answer)
    const given = await answer
    if (given.cut === true || (given.cut && !known)) response.destroy()
    else send(response, given)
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
