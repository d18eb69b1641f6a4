/** Prints every page the registry knows, aliases included: the list from which a firm's menus are made. */
import './install.mjs'

const { createServer } = await import('vite')
const server = await createServer({
  logLevel: 'error',
  appType: 'custom',
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
})
try {
  const { sources, aliases } = await server.ssrLoadModule('/src/registry.ts')
  const pages = await Promise.all(
    sources.map(async ({ folder, load }) =>
      Object.keys(await load()).map(page => (folder ? `${folder}/${page}` : page)),
    ),
  )
  console.log([...pages.flat(), ...Object.keys(aliases)].sort().join('\n'))
} finally {
  await server.close()
}
