import { build } from 'vite'

/** E2E_BUILT=1 walks through the build that is there. */
export async function setup() {
  if (!process.env.E2E_BUILT) await build({ logLevel: 'warn' })
}
