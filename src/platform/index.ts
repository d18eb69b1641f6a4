import type { Phone } from './phone'
import { browser } from './browser'

export * from './phone'
export { compareVersion } from './versions'

export let phone: Phone = browser

/** Puts another phone in place of the browser. */
export function usePhone(other: Phone) {
  phone = other
}
