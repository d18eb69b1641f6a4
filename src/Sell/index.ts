/** What the firm sells, and to whom. */
export * from './XSQuote'
