/** The entry of a table under a key that comes from outside: "constructor" is none. */
export const knownIn = <T>(table: Readonly<Record<string, T>>, key: string): T | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined
