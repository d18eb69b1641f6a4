import type { Module } from '../index.ts'

export const menu: Module['menu'] = {}

/** What outside processors get and bring back. */
export const bills: Module['bills'] = {}
