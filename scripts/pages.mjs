/**
 * Prints every page the registry knows, aliases included: the list from which a firm's menus are made. With a page's
 * name it prints what that page is when all its shared words are put together; pages that depend on what they are
 * opened with take that as JSON, such as '{"code":1}'. "*" prints all of them so: what a change of a shared word does to
 * pages shows when that is compared before and after.
 */
import './install.mjs'
import { inspect } from 'node:util'

const [, , name, extras = '{}'] = process.argv

const { createServer } = await import('vite')
const server = await createServer({
  logLevel: 'error',
  appType: 'custom',
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
})

/** Fields, each with where its value comes from and what is asked of it, without what is left unsaid. */
function told(value, { sources = {}, checks = {} } = {}) {
  if (Array.isArray(value)) return value.map(each => told(each, { sources, checks }))
  if (value?.constructor !== Object) return value
  // A component.
  if (value.__name) return value.__name
  const { sources: from, checks: asked, ...rest } = value
  const { key } = value
  const whole = { ...rest, ...(key && { source: sources[key], check: checks[key] }) }
  return Object.fromEntries(
    Object.entries(whole)
      .filter(([, each]) => each !== undefined && each !== '')
      .map(([word, each]) => [
        word,
        told(REPEATS.has(word) ? keysOf(each) : each, { sources: from, checks: asked }),
      ]),
  )
}

/** Here fields are named that have been told. */
const REPEATS = new Set(['first', 'fills', 'also'])
const keysOf = fields => (Array.isArray(fields) ? fields.map(keysOf) : (fields.key ?? fields))

const WAYS = 'atRate byRate difference lessPercent percentWithin perRate product productAnd total'.split(' ')

/** Lets each way to work a figure out be told by the word for it. */
async function nameFormulas() {
  const kit = await server.ssrLoadModule('/src/kit/index.ts')
  for (const name of WAYS) Object.defineProperty(kit[name]({}, {}, {}).result, 'name', { value: name })
}

try {
  await nameFormulas()
  const { sources, aliases } = await server.ssrLoadModule('/src/registry.ts')
  const pages = {}
  for (const { folder, load } of sources)
    for (const [page, drawn] of Object.entries(await load()))
      pages[folder ? `${folder}/${page}` : page] = drawn
  const names = Object.keys(pages).sort()
  function print({ definition = 'drawn by a component of its own' }) {
    const given = typeof definition === 'function' ? definition(JSON.parse(extras)) : definition
    console.log(inspect(told(given), { depth: null, breakLength: 120, compact: 3, maxArrayLength: null }))
  }
  if (name === '*')
    for (const page of names) {
      console.log(`\n# ${page}`)
      print(pages[page])
    }
  else if (name) {
    const page = pages[aliases[name] ?? name]
    if (!page) throw new Error(`No page is called ${name}`)
    print(page)
  } else console.log([...names, ...Object.keys(aliases)].sort().join('\n'))
} finally {
  await server.close()
}
