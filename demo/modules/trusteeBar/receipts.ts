import type { Module } from '../index.ts'

export const menu: Module['menu'] = {}

/** Goods that customers entrust to the firm, and get back. */
export const bills: Module['bills'] = {}
