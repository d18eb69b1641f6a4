import type { Page } from '../../lib/pages'
import { alert } from '../../lib/tips'
import type { CameraDefinition, CodeReader } from '../definitions/camera'
import ScanPage from './ScanPage.vue'

export const cameraPage = <Definition extends CameraDefinition>(
  definition: Definition,
): Page<Definition> => ({
  component: ScanPage,
  definition,
})

/** Hands the first code that is read to the page below. */
export const oneCode = (title: string, leaves: string) =>
  cameraPage({
    title,
    leaves,
    cancels: true,
    reads: window => ({
      take(code) {
        window.answer = code
        window.back()
      },
    }),
  })

/** Hands each code at once to the page below. */
export const eachCode = (title: string, leaves: string) =>
  cameraPage({
    title,
    leaves,
    // Whoever comes here by an address alone scans for no bill.
    reads: ({ info }) => (info.reader instanceof Object ? (info.reader as CodeReader) : { take() {} }),
  })

/** Says of which code it speaks: another may have been read meanwhile, or the page been left. */
export const alertOf = (code: string, text: string) => alert(text, text.includes(code) ? '' : code)
