import type { Answer, Row } from '../answers.ts'
import type { BillKind } from '../bills/kinds.ts'
import type { Firm } from '../bills/store.ts'
import { texts } from '../data.ts'
import { addLists, type ShortList } from '../masters.ts'
import { accounts } from './accounts.ts'
import { approve } from './approve.ts'
import { barManage } from './barManage.ts'
import { contract } from './contract.ts'
import { expenses } from './expenses.ts'
import { loans } from './loans.ts'
import { production } from './production.ts'
import { purchase } from './purchase.ts'
import { sell } from './sell.ts'
import { sflc } from './sflc.ts'
import { terminal } from './terminal.ts'
import { trustee } from './trustee.ts'
import { trusteeBar } from './trusteeBar.ts'
import { wareHouse } from './wareHouse.ts'
import { wareHouseBar } from './wareHouseBar.ts'
import { workShop } from './workShop.ts'

/** All that the servers know of a module of the app. */
export interface Module {
  /** Its id and its name in the home menu. */
  id: string
  name: string
  /** The folder of its pages. */
  folder: string
  /** Its entrances by group: what each is called, and the page that it opens. */
  menu: Record<string, Record<string, string>>
  /** The controllers whose bills wait behind an entrance, where its page is not called like the one of them. */
  behind?: Record<string, string[]>
  /** Its bill types by their controllers. */
  bills: Record<string, BillKind>
  /** The names of its operation types by the code of the bill kind. */
  operations?: Record<string, string>
  /** Short lists of its own. Every field whose name ends like a list's takes its codes from there. */
  lists?: Record<string, ShortList>
  /** What stands in the fields of its sample bills whose names do not tell it. */
  texts?: Record<string, string[]>
  /** Calls that belong to no bill type. */
  calls?: Record<string, (body: Row, firm: Firm) => Answer>
  /** Codes to print and scan, by heading: each with what it stands for. */
  barcodes?: Record<string, [code: string, caption: string][]>
}

/** The modules in the order of the home menu. */
export const modules: Module[] = [
  trustee,
  trusteeBar,
  workShop,
  contract,
  approve,
  production,
  wareHouse,
  wareHouseBar,
  sflc,
  purchase,
  sell,
  accounts,
  expenses,
  loans,
  barManage,
  terminal,
]

for (const module of modules) {
  addLists(module.lists, module.operations)
  Object.assign(texts, module.texts)
}

export const allBills: Record<string, BillKind> = Object.assign({}, ...modules.map(({ bills }) => bills))
export const behind: NonNullable<Module['behind']> = Object.assign({}, ...modules.map(({ behind }) => behind))
export const ownCalls: NonNullable<Module['calls']> = Object.assign({}, ...modules.map(({ calls }) => calls))
