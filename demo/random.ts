export type Random = ReturnType<typeof random>

/** The same chances for the same seed, so that the demo tells the same story after every start. */
export function random(seed: string) {
  let state = 7
  for (const letter of seed) state = Math.imul(state ^ letter.charCodeAt(0), 2654435761)
  const chance = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  const whole = (from: number, to: number) => from + Math.floor(chance() * (to - from + 1))
  return {
    whole,
    likely: (share: number) => chance() < share,
    one: <T>(of: readonly T[]) => of[whole(0, of.length - 1)]!,
    digits: (count: number) => String(whole(0, 10 ** count - 1)).padStart(count, '0'),
  }
}

const DAY = 24 * 60 * 60 * 1000

/** The date so many days after another, both as 2024-03-05. */
export const daysAfter = (date: string, days: number) =>
  new Date(Date.parse(date) + days * DAY).toISOString().slice(0, 10)

/** The date so many days ago, as 2024-03-05. */
export function daysAgo(days: number) {
  const date = new Date(Date.now() - days * DAY)
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 10)
}
