import { EventEmitter, once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, request as ask, type IncomingMessage, type ServerResponse } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'

/** Playwright keeps its script for pages as a text in its bundle. */
function playwrightsScript() {
  const folder = dirname(createRequire(import.meta.url).resolve('playwright-core/package.json'))
  const bundle = readFileSync(join(folder, 'lib/coreBundle.js'), 'utf8')
  for (const [, literal = ''] of bundle.matchAll(/^\s*source\d* = ('.*');$/gm))
    if (literal.includes('InjectedScript: () => InjectedScript')) return (0, eval)(literal) as string
  throw new Error('Playwright keeps its script for pages in another way now: see playwrightsScript()')
}

/** What lies in every page: inside.js with what it asks for. */
export const SCRIPT = `{
  const playwright = () => { const module = {}; ${playwrightsScript()}; return module.exports.InjectedScript() }
  ${readFileSync(new URL('inside.js', import.meta.url), 'utf8')}
}`

/** Addresses below this one are answered here, whatever the host. */
const OWN = '/-walks-/'

/**
 * The network of one phone: a proxy that puts inside.js into every page, and tells "pageerror" and "console" of it.
 */
export class Line extends EventEmitter {
  private readonly server = createServer((request, response) =>
    this.answer(request, response).catch(() => response.destroy()),
  )

  /** `film` is the file that the camera plays. */
  constructor(private readonly film?: string) {
    super()
  }

  async open() {
    this.server.listen(0, '127.0.0.1')
    await once(this.server, 'listening')
    return `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`
  }

  close() {
    this.server.close()
    this.server.closeAllConnections()
  }

  /** What the pages ask the line itself for. */
  private readonly own: Record<string, (request: IncomingMessage) => unknown> = {
    script: () => SCRIPT,
    film: () => readFileSync(this.film!),
    tell: async request => {
      const { event, words } = JSON.parse(await text(request)) as { event: string; words: string }
      this.emit(event, words)
    },
  }

  private async answer(request: IncomingMessage, response: ServerResponse) {
    const { url = '', method, headers } = request
    const { pathname } = new URL(url)
    if (pathname.startsWith(OWN)) return response.end(await this.own[pathname.slice(OWN.length)]!(request))
    // What a worker has kept would hide what the app loads, and when.
    if (headers['service-worker']) return response.writeHead(404).end()

    const asked = ask(url, { method, agent: false, headers: { ...headers, 'accept-encoding': 'identity' } })
    request.pipe(asked)
    const [answer] = (await once(asked, 'response')) as [IncomingMessage]
    delete answer.headers['content-length']
    response.writeHead(answer.statusCode!, answer.headers)
    if (method === 'GET' && answer.headers['content-type']?.startsWith('text/html'))
      response.end((await text(answer)).replace('<head>', `<head><script src="${OWN}script"></script>`))
    else await pipeline(answer, response)
  }
}
