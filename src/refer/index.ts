/*
 * Makes a page for each entry of `pickers`, under the same name and on one shared component, and
 * adds the page for goods sorts.
 */
import type { Folder, Page } from '../lib/pages'
import { pickers, type Picker } from '../lib/pickers'
import type { Extras } from '../lib/windows'
import type { Source } from './choosing'
import PickerPage from './PickerPage.vue'
import { referenceSource, sortsSource } from './sources'

/**
 * A function, because a reference's source depends on the extras its window was opened with.
 */
const page = (definition: (extras: Extras) => Source): Page => ({ component: PickerPage, definition })

const references = Object.entries<Picker>(pickers).map(
  ([name, picker]) => [name, page(extras => referenceSource(picker, extras))] as const,
)

export const pages: Folder = {
  ...Object.fromEntries(references),
  MaterialSortRefs: page(() => sortsSource),
}
