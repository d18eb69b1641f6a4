import { expect, it, vi } from 'vitest'
import { loggedInPhone } from '../testing'
import { ask, change, outcomeOf, post } from './server'

/** A web server that lets each id through once; gives the ids that have come. */
function gate() {
  const ids: unknown[] = []
  vi.stubGlobal('fetch', async (_: string, { headers }: { headers: Record<string, string> }) => {
    const id = headers['X-Request-Id']
    const status = id && ids.includes(id) ? 409 : 200
    ids.push(id)
    return new Response('{"code":200}', { status })
  })
  return ids
}

it('gives an id of its own to each call that changes something, where the app comes from', async () => {
  loggedInPhone()
  const ids = gate()
  for (const call of [change, change, post, ask]) await call('/X/Insert', {})
  expect(ids.map(id => typeof id)).toEqual(['string', 'string', 'string', 'undefined'])
  expect(new Set(ids).size).toBe(4)

  loggedInPhone({ comesFrom: () => false })
  await change('/X/Insert')
  expect(ids.at(-1)).toBeUndefined()
})

it('takes the refusal of a repeated id for a lost answer', async () => {
  loggedInPhone()
  gate()
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  vi.spyOn(Date, 'now').mockReturnValue(1)
  expect((await outcomeOf(change('/X/Insert'))).is).toBe('done')
  expect((await outcomeOf(change('/X/Insert'))).is).toBe('unsure')
  vi.restoreAllMocks()
})
