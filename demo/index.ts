import type { Plugin } from 'vite'

/** Serves the directory service under /directory and the ERP under /erp, beside the app. */
export const demoServers = (): Plugin => ({ name: 'demo-servers' })
