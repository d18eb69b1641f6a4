const TYPES: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript',
  css: 'text/css',
  svg: 'image/svg+xml',
  png: 'image/png',
  wasm: 'application/wasm',
}

/** What a page cannot say of itself. */
const GUARD = {
  'Content-Security-Policy': "frame-ancestors 'none'",
  'X-Content-Type-Options': 'nosniff',
  'Referrer-Policy': 'no-referrer',
}

/** A file of the app as a web server would give it. */
export const served = (name: string, content: BodyInit) =>
  new Response(content, {
    headers: { ...GUARD, 'Content-Type': TYPES[name.replace(/.*\./, '')] ?? 'application/octet-stream' },
  })
