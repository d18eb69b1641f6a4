import type { BillKind, Table } from '../../firm.ts'
import { walked } from '../../bills/road.ts'
import { attachments } from '../../bills/shapes.ts'

/** Bills of other modules, as their approvers get them. */
export const approved = {
  status: 'Approval',
  states: walked,
  steps: {},
  road: 'walked' as const,
  samples: 20,
}

/** A kind whose fields and tables all begin with one word. */
export const kindOf = (
  title: string,
  prefix: string,
  word: string,
  header: string,
  tables: Record<string, Table> = {},
): BillKind => ({
  ...approved,
  title,
  prefix,
  id: word + 'MainID',
  number: word + 'Code',
  header,
  tables: { ...tables, [word + 'DocumentTable']: attachments },
})
