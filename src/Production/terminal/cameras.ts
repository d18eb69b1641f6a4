import { cameraPage, codeAfterCode, type CameraDefinition } from '../../kit'
import { post } from '../../lib/server'
import { identity, terminalId } from '../../lib/user'
import { initialize } from './queue'
import { ownStation } from './station'

/** How many reports stood in the queue before the last code went there: with one more, it went in. */
let before = Infinity
const queued = async () => (await initialize()).length

/** Puts tasks and processes into the queue of reports. */
export const saoma = codeAfterCode({
  title: '扫码',
  leaves: '扫码完成',
  async posts(BasicBarcode) {
    before = Infinity
    before = await queued()
    const { userName, dbName, uuid } = identity()
    return post('/SCScanYielding/ScanBar', { BasicBarcode, userName, dbName, uuid })
  },
  wentIn: async () => (await queued()) > before,
})

/** Reports pieces, in one line with those that are scanned into the field of the station. */
export const saoma2 = cameraPage<CameraDefinition>({
  title: '扫码',
  reads: () =>
    ownStation().withCamera(BarPartNumber => {
      const { userName, dbName, uuid } = identity()
      const ScanDeviceID = terminalId()
      return post('/SCUnbindBarBrush/MobileBar', { BarPartNumber, ScanDeviceID, userName, dbName, uuid })
    }),
})
