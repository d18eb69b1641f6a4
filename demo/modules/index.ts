/*
 * Brings the modules together so that bills and calls can be looked up in one place. Loading it
 * has a side effect: the lists and texts of each module go into shared tables. The exported maps
 * are merged from the same array.
 */
import type { BillKind, Module } from '../firm.ts'
import { texts } from '../data.ts'
import { addLists } from '../masters.ts'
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

/**
 * Where two modules use the same key, the one later in the array wins.
 */
export const allBills: Record<string, BillKind> = Object.assign({}, ...modules.map(({ bills }) => bills))
/**
 * A module may leave this out, as Object.assign skips undefined sources; the same holds for calls
 * below.
 */
export const behind: NonNullable<Module['behind']> = Object.assign({}, ...modules.map(({ behind }) => behind))
export const ownCalls: NonNullable<Module['calls']> = Object.assign({}, ...modules.map(({ calls }) => calls))
