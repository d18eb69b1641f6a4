import * as kit from '../kit'
import type { DetailsDefinition, ListDefinition } from '../kit'

/** A bill as its users call it, and as the server keeps it. */
export interface Bill {
  /** The titles of its pages follow. */
  name: string
  controller: string
  /** The field that holds its id. */
  id: string
  /** The word of the status. */
  status: string
}

export type Listed = Omit<ListDefinition, 'title' | 'path' | 'counts' | 'status' | 'id'> & {
  /** The page of a single bill. */
  details?: string
}
export type Detailed = Omit<DetailsDefinition, 'title' | 'id' | 'load'>

/** The list in which such bills are found, and the page of a single one. */
export const pagesOf = ({ name, controller, id, status }: Bill) => ({
  list: ({ details, ...list }: Listed) =>
    kit.list({
      title: name + '记录',
      path: controller + '/getList',
      counts: controller + '/getStatusDetail',
      status,
      id,
      opens: details ? { page: details, extras: [id] } : undefined,
      ...list,
    }),

  details: (details: Detailed) =>
    kit.details({ title: name + '『详情』', id, load: controller + '/getOne', ...details }),
})
