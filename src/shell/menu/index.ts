/*
 * Sets up the menu pages; two components serve four of them, told apart by their definitions. What
 * a definition leaves out comes from the window.
 */
import Entrances from './Entrances.vue'
import EntrancePicker from './EntrancePicker.vue'
import Home from './Home.vue'
import type { MenuPage, PickerPage } from './menu'

/** The module that holds the entrances each user has chosen. */
const FAVOURITES = '0699'

export const home = { component: Home }

export const twoHome = {
  component: Entrances,
  definition: { title: '常用功能', module: FAVOURITES } satisfies MenuPage,
}
export const OldtwoHome = { component: Entrances, definition: {} satisfies MenuPage }

/**
 * It names no module: the entrances offered are those of the MenuModuleID its opener passes.
 */
export const twoHomeEdit = {
  component: EntrancePicker,
  definition: { action: '/insertUserEntrance', hint: '选择要加入常用功能的入口' } satisfies PickerPage,
}
export const twoHomeDel = {
  component: EntrancePicker,
  definition: {
    title: '移除常用功能',
    module: FAVOURITES,
    action: '/deleteUserEntrance',
    hint: '选择要移除的入口',
  } satisfies PickerPage,
}
