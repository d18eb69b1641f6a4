import type { Plugin } from 'vite'

/** What the app may load and run, and whom it may call. */
function policyOf({ VITE_DIRECTORY_SERVICE = '', VITE_SERVERS = '' }: Record<string, string | undefined>) {
  const servers = `${VITE_DIRECTORY_SERVICE} ${VITE_SERVERS}`
    .split(/\s+/)
    // A path would stand for itself alone. What has no server of its own is the app's.
    .flatMap(address => /^https?:(\/\/[^/]+)?/.exec(address)?.[0] ?? [])
  return [
    "default-src 'none'",
    "script-src 'self' 'wasm-unsafe-eval'",
    "style-src 'self'",
    "img-src 'self' blob:",
    ["connect-src 'self' data:", ...new Set(servers)].join(' '),
    "worker-src 'self'",
    "manifest-src 'self'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ')
}

/**
 * Keeps strangers' code out of the app. The page says itself what may run in it, since as a package it comes without
 * a web server; the rest is in the headers of web servers, as the README tells them and the preview sends them.
 */
export function protection(): Plugin {
  let policy = ''
  return {
    name: 'protection',
    configResolved({ env }) {
      policy = policyOf(env)
    },
    transformIndexHtml(_, { server }) {
      // The development server puts scripts and styles into the page.
      if (server) return []
      const attrs = { 'http-equiv': 'Content-Security-Policy', content: policy }
      return [{ tag: 'meta', attrs, injectTo: 'head-prepend' }]
    },
    configurePreviewServer({ middlewares }) {
      middlewares.use(({ url = '' }, response, next) => {
        const own = !/^\/(directory|erp)\//.test(url)
        response.setHeader('Content-Security-Policy', own ? `${policy}; frame-ancestors 'none'` : 'sandbox')
        response.setHeader('X-Content-Type-Options', 'nosniff')
        response.setHeader('Referrer-Policy', 'no-referrer')
        next()
      })
    },
  }
}
