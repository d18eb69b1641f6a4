import { codeAfterCode } from '../../kit'
import { post } from '../../lib/server'
import { identity, terminalId } from '../../lib/user'
import { ownStation, PIECES } from './station'

const doubt = (done: string) => `没有收到答复，此条码可能已经${done}。请返回核对后再决定是否重扫。`

/** Puts tasks and processes into the queue of reports. */
export const saoma = codeAfterCode({
  title: '扫码',
  leaves: '扫码完成',
  posts(BasicBarcode) {
    const { userName, dbName, uuid } = identity()
    return post('/SCScanYielding/ScanBar', { BasicBarcode, userName, dbName, uuid })
  },
  doubt: doubt('记入待提交的报工'),
})

/** Reports pieces. */
export const saoma2 = codeAfterCode({
  title: '扫码',
  posts(BarPartNumber) {
    const { userName, dbName, uuid } = identity()
    const ScanDeviceID = terminalId()
    return post('/SCUnbindBarBrush/MobileBar', { BarPartNumber, ScanDeviceID, userName, dbName, uuid })
  },
  lists: '条码:',
  doubt: doubt('报工'),
  leftTo: {
    place: PIECES,
    takes: () => ownStation().isUnmanned(),
    goOn: () => void ownStation().takeUp(),
  },
})
