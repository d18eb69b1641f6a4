import { cameraPage } from './camera'
import { scanVisit, type ScanDefinition } from './visit'

const page = (definition: ScanDefinition) =>
  cameraPage({ ...definition, leaves: '完成', reads: window => scanVisit(definition, window) })

export const saoma = page({ title: '扫描条码', codes: 'in', newBatch: true })
export const saomaDel = page({ title: '移除条码', codes: 'out', newBatch: false })
/** Takes codes out of a saved bill that has no batch yet. */
export const saomaUpdate = page({ title: '移除条码', codes: 'out', newBatch: true })
