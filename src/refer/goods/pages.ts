/*
 * Two entries for one component: `material` gathers many goods, `materialDX` hands over a single
 * one.
 */
import type { Page } from '../../lib/pages'
import type { GoodsDefinition } from './goods'
import GoodsPage from './GoodsPage.vue'

export const material: Page<GoodsDefinition> = { component: GoodsPage, definition: { many: true } }
export const materialDX: Page<GoodsDefinition> = { component: GoodsPage, definition: { many: false } }
