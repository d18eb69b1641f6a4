import type { Module } from '../index.ts'

export const menu: Module['menu'] = {}

export const bills: Module['bills'] = {}
