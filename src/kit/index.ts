import type { Page } from '../lib/pages'
import type { Extras } from '../lib/windows'
import DetailsPage from './DetailsPage.vue'
import FormPage from './FormPage.vue'
import ListPage from './ListPage.vue'
import ReferPage from './ReferPage.vue'
import type { DetailsDefinition } from './details'
import type { FormDefinition } from './form'
import type { ListDefinition } from './list'
import type { ReferDefinition } from './refer'

/** The page designs of bills. A definition says everything by which one bill type's page differs. */
export const list = (definition: ListDefinition): Page => ({ component: ListPage, definition })
/** What a details page shows and does may depend on what it is opened with. */
export const details = (definition: DetailsDefinition | ((extras: Extras) => DetailsDefinition)): Page => ({
  component: DetailsPage,
  definition,
})
export const refer = (definition: ReferDefinition): Page => ({ component: ReferPage, definition })
export const form = <Key extends string>(definition: FormDefinition<Key>): Page => ({
  component: FormPage,
  definition,
})

export * from './fields'
export { dates, type Filter } from './filter'
export { goodsOf, overviewOf } from './sublist'
export { long } from './show'
export { byHand, byToday, byUser, inserts, updates } from './form'
export { headerInLines, mapAndLines, mapAndNamedLines, mapOnly } from './bodies'
