import { oneCode } from '../kit'

/** The barcodes of packages. */
export * from './UCSpliting'
export * from './UCCombine'

export const saoma = oneCode('扫码', '取消')
