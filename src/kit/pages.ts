export * from './goods/pages'
export * from './scan/pages'
