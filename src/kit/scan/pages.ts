import { cameraPage } from './camera'
import { scannedCodes, type ScannedCodes } from './codes'
import { show } from '../show'

/** Reads codes into a bill, or out of it, and lists those that it holds. */
const page = (title: string, isOut: boolean) =>
  cameraPage({
    title,
    leaves: '完成',
    reads({ info }) {
      // Whoever comes here by an address alone scans for no bill.
      const scanned = info.scanned instanceof Object ? (info.scanned as ScannedCodes) : scannedCodes()
      const { state, open, take } = scanned
      open(isOut)
      return {
        take,
        get state() {
          return { texts: state.codes.map(code => show('{BarcodeDetails|BasicBarcode}', code)) }
        },
        get queue() {
          return { codes: state.waiting.map(code => ({ code })), stuck: state.stuck }
        },
      }
    },
  })

export const saoma = page('扫描条码', false)
export const saomaDel = page('移除条码', true)
/** Takes codes out of a saved bill that has no batch yet. */
export const saomaUpdate = page('移除条码', true)
