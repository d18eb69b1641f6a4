export type Row = Record<string, unknown>

/** What both servers answer. */
export interface Answer {
  code: number
  message?: string
  data?: unknown
  rows?: Row[]
  total?: number
  pageCount?: number
  [more: string]: unknown
}

/** What an answer tells about one bill. */
export const tablesIn = ({ data }: Answer) => data as Record<string, Row[]>

/** A call that the server turns down, with the message for the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly data?: unknown,
  ) {
    super(message)
  }
}

export const text = (value: unknown) => String(value ?? '').trim()

const PAGE_SIZE = 20

/** One page of many rows, numbered through; only the rows of that page are made. */
export function paged<T>(found: T[], page: unknown, show: (item: T) => Row): Answer {
  const start = (Math.max(Number(page) || 1, 1) - 1) * PAGE_SIZE
  return {
    code: 200,
    rows: found
      .slice(start, start + PAGE_SIZE)
      .map((item, place) => ({ RowNumberID: start + place + 1, ...show(item) })),
    total: found.length,
    pageCount: Math.ceil(found.length / PAGE_SIZE),
  }
}
