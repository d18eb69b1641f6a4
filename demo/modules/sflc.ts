import type { Module } from './index.ts'

/** Goods that production centres send to one another. */
export const sflc: Module = {
  id: '0613',
  name: '中心调拨',
  folder: 'SFLC',
  menu: {},
  bills: {},
}
