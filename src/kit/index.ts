import './looks.css'
import type { Page } from '../lib/pages'
import type { Extras } from '../lib/windows'
import type { DetailsDefinition } from './definitions/details'
import type { FormDefinition } from './definitions/form'
import type { ListDefinition, ReferDefinition } from './definitions/list'
import DetailsPage from './details/DetailsPage.vue'
import FormPage from './form/FormPage.vue'
import ListPage from './list/ListPage.vue'
import ReferPage from './list/ReferPage.vue'

/**
 * Every word with which bills and their pages are told. A definition says everything by which one bill type's
 * page differs; the rest of the kit is how such pages work.
 */

/**
 * A definition whose words are all known. By itself the compiler lets any word pass that comes with a constant, and a
 * mistyped one would be lost without a sound. What it calls `Said` it finds out from the definition.
 */
export type Only<Known, Said extends string> = Known & {
  [Word in Said]?: Word extends keyof Known ? unknown : string extends Word ? unknown : 'no such word'
}

export const list = <Said extends string = never>(definition: Only<ListDefinition, Said>): Page => ({
  component: ListPage,
  definition,
})
export const refer = <Said extends string = never>(definition: Only<ReferDefinition, Said>): Page => ({
  component: ReferPage,
  definition,
})
/** What a details page shows and does may depend on what it is opened with. */
export const details = <Said extends string = never>(
  definition: Only<DetailsDefinition, Said> | ((extras: Extras) => DetailsDefinition),
): Page => ({
  component: DetailsPage,
  definition,
})
/** What a form fills in and how it is saved may depend on what it is opened with. */
export const form = <Key extends string, Said extends string = never>(
  definition: Only<FormDefinition<Key>, Said> | ((extras: Extras) => FormDefinition<Key>),
): Page => ({
  component: FormPage,
  definition,
})

export type * from './definitions/camera'
export type * from './definitions/details'
export type * from './definitions/effects'
export type * from './definitions/field'
export * from './definitions/form'
export type * from './definitions/list'
export type * from './definitions/rules'
export type * from './definitions/table'
export type { Totals } from './totals'

export * from './fields'
export * from './show'
export { blankAtFirst, period } from './list/filter'

export {
  byDocument,
  byFirstLine,
  byNow,
  byOpener,
  byToday,
  byUser,
  leftEmpty,
  sumOf,
  today,
  userAs,
} from './form/sources'
export { empties, when, whenever } from './form/effects'
export {
  atRate,
  byRate,
  difference,
  lessPercent,
  onLeaving,
  percentWithin,
  perRate,
  product,
  productAnd,
  sets,
  total,
} from './form/rules'
export { atLeast, atMost, belowNought, notNegative, notZero, positive, required } from './form/checks'
export {
  headerBesideLines,
  headerInLines,
  linesOfOneKind,
  linesUnder,
  mapAndLines,
  oneEmptyLine,
} from './form/bodies'
export { fillable } from './kinds'

export { alertOf, cameraPage, eachCode, oneCode } from './scan/camera'
export { answerTo, tireless } from './scan/tireless'

/** For pages that no definition fits. */
export { carryOut, tellOutcome, type Action } from './actions'
export { default as ActionBar } from './ActionBar.vue'
export { default as LineHead } from './LineHead.vue'
export { default as PairsView } from './PairsView.vue'

export { OpenPhotosView, photos, PhotosView } from './photos'
