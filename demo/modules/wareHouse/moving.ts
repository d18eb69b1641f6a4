import type { Module } from '../index.ts'

export const menu: Module['menu'] = {}

/** What moves between the warehouses, and between them and production. */
export const bills: Module['bills'] = {}

export const operations: Module['operations'] = {}
