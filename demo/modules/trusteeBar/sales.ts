import type { Module } from '../index.ts'

export const menu: Module['menu'] = {}

/** What is sold on behalf of those who entrusted it. */
export const bills: Module['bills'] = {}
