import type { Folder } from '../lib/pages'
import * as bills from './bills'
import { kinds, type Kind } from './kinds'
import * as summary from './summary'
import * as transfer from './transfer'

function pagesOf(
  name: string,
  [title, quantity, status, submitted, draft, types, newTypes = types, storedTypes = types]: Kind,
): Folder {
  const controller = '/' + name
  return {
    [name]: bills.list(title, controller, status, submitted, types, name + 'Details'),
    [name + 'Details']: bills.details(title + '详情', controller, quantity, name + 'Update'),
    [name + 'Create']: bills.create('新建' + title, controller, quantity, newTypes, draft),
    [name + 'Update']: bills.update('修改' + title, controller, quantity, storedTypes),
  }
}

/** The stock that the workshops keep themselves. */
export const pages: Folder = Object.assign(
  {},
  ...Object.entries(kinds).map(([name, kind]) => pagesOf(name, kind)),
  transfer,
  summary,
)
