/** Builds the app and serves it with the demo servers from one address. */
import './install.mjs'

const { build, preview } = await import('vite')
await build({ logLevel: 'error' })
const server = await preview({ logLevel: 'error', preview: { host: true } })
const { local, network } = server.resolvedUrls

console.log(`
  企业移动管理  ${local[0]}
  on a phone    ${network.join('  ') || '(no network)'}
  to scan       ${local[0]}erp/barcodes

  Company HX, user wang, password 123456; or try the demo login of the guide.
  Ctrl+C ends it.
`)
