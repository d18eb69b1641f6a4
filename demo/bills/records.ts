import type { Actions, BillKind } from '../firm.ts'
import { text } from '../answers.ts'

/** What the warehouse posts stands among the records of those who buy or sell, until it is taken back. */
export const recordedAs =
  (controller: string): BillKind['also'] =>
  ({ Check, Abandon }, { kind, find }, firm) => {
    const records = () => firm.book(controller).bills
    const numberOf = (id: unknown) => find(id).header[kind.number]
    const id = kind.actionId ?? kind.id
    return {
      Check(body, user) {
        const answer = Check!(body, user)
        const { header, tables } = find(body[id])
        const [goods = []] = Object.values(tables)
        records().unshift({
          id: String(Math.max(0, ...records().map(({ id }) => Number(id))) + 1),
          state: '02',
          header: { ...header },
          tables: { SubTable: goods.map(line => ({ InTaxMoney: line.PurchaseMoney, ...line })) },
          cites: [],
        })
        return answer
      },
      Abandon(body, user) {
        const answer = Abandon!(body, user)
        const place = records().findIndex(({ header }) => text(header.InOutCode) === text(numberOf(body[id])))
        if (place >= 0) records().splice(place, 1)
        return answer
      },
    }
  }

/** Those who buy or sell look for what they have traded themselves, not for what a keeper has moved. */
export const foundByTrader = ({ getList }: Actions): Actions => ({
  getList: ({ PersonCode = '', ...body }, user) => getList!({ ...body, CountermanCode: PersonCode }, user),
})
