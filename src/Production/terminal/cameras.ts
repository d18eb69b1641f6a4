import { cameraPage, codeAfterCode, type CameraDefinition } from '../../kit'
import { post } from '../../lib/server'
import { identity, terminalId } from '../../lib/user'
import { initialize } from './reports'
import { ownStation } from './station'

/** Puts tasks and processes among the reports. */
export const toReports = codeAfterCode({
  path: 'Production/saoma',
  posts(BasicBarcode) {
    const { userName, dbName, uuid } = identity()
    return post('/SCScanYielding/ScanBar', { BasicBarcode, userName, dbName, uuid })
  },
  count: async () => (await initialize()).length,
})
export const saoma = cameraPage<CameraDefinition>({
  title: '扫码',
  leaves: '扫码完成',
  reads: window => toReports().on(window),
})

/** Reports pieces, in one queue with those that are scanned into the field of the station. */
export const saoma2 = cameraPage<CameraDefinition>({
  title: '扫码',
  reads: () =>
    ownStation().withCamera(BarPartNumber => {
      const { userName, dbName, uuid } = identity()
      const ScanDeviceID = terminalId()
      return post('/SCUnbindBarBrush/MobileBar', { BarPartNumber, ScanDeviceID, userName, dbName, uuid })
    }),
})
