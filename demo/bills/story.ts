import type { BillKind, Content } from '../firm.ts'
import type { Row } from '../answers.ts'
import { lists, type Item } from '../masters.ts'
import { piecesOf, rounded } from '../packages.ts'
import { daysAgo, type Random } from '../random.ts'
import { billNumber } from './samples.ts'

/**
 * What the firm and its people have dealt in of late. Each deal goes from document to document; those on its way
 * tell of the same goods and sums, and name one another.
 */

/**
 * What the number of a document begins with, how many days after the first one it is written, and which one it was
 * made of, where a document is cited but once.
 */
type Documents<Name extends string> = Record<
  Name,
  readonly [prefix: string, later: number, cited?: NoInfer<Name>]
>

/** So long ago the oldest deal began. */
const DAYS = 125

/** How far a deal has come. */
export interface Course<Name extends string> {
  /** All its documents have the same. */
  id: string
  /** The states of the documents that there are by now. */
  states: Partial<Record<Name, string>>
  dateOf(document: Name): string
  /** The number of a document, once that is written. */
  codeOf(document: Name): string
}

interface Story<Name extends string, Deal> {
  documents: Documents<Name>
  /** How far deals have come, the latest first: the states of their documents, - for one that they do without. */
  stages: string[]
  /** How many deals there are in each stage. */
  ofEach: number
  dealOf: (course: Course<Name>, place: number) => Deal
  /** What a document says besides the header that all of its deal have in common. */
  contentOf: (document: Name, deal: Deal) => Content
}

/** What all documents of a deal say, and what the first one cites of other deals. */
interface Common {
  header: Row
  cites?: string[]
}

/** Gives the documents of each kind, as its sample bills, and all deals, the newest first. */
export function tell<Name extends string, Deal extends Course<Name> & Common>(story: Story<Name, Deal>) {
  const { documents, stages, ofEach, dealOf, contentOf } = story
  const names = Object.keys(documents) as Name[]
  const all = stages.length * ofEach

  function courseOf(place: number): Course<Name> {
    const number = all - place
    const reached = stages[Math.floor(place / ofEach)]!.split(' ')
    const states = Object.fromEntries(
      reached.flatMap((state, step) => (state === '-' ? [] : [[names[step], state]])),
    ) as Course<Name>['states']
    const dateOf = (document: Name) => daysAgo(Math.floor((place * DAYS) / all) - documents[document][1])
    return {
      id: String(10000 + number),
      states,
      dateOf,
      codeOf: document =>
        states[document] ? billNumber(documents[document][0], dateOf(document), number) : '',
    }
  }

  let told: Deal[] | undefined
  const deals = () => (told ??= Array.from({ length: all }, (_, place) => dealOf(courseOf(place), place)))

  function storyOf(document: Name) {
    const [prefix, , cited] = documents[document]
    const samples = () =>
      deals().flatMap((deal, place) => {
        const state = deal.states[document]
        if (!state) return []
        const isFirst = names.find(name => deal.states[name]) === document
        const common = {
          BillDate: deal.dateOf(document),
          GenerationTypeNumber: isFirst ? 'ManuallyCreate' : 'ReferCreate',
          ReferBillCode: cited ? deal.codeOf(cited) : '',
        }
        function tell() {
          const { header, tables } = contentOf(document, deal)
          return { header: { ...common, ...deal.header, ...header }, tables }
        }
        const cites = () => (cited ? [`${cited} ${deal.id}`] : (isFirst && deal.cites) || [])
        return { state, number: all - place, cites, tell }
      })
    return { prefix, samples } satisfies Partial<BillKind>
  }
  return { storyOf, deals }
}

export const workIn = (dept: string) =>
  lists.Person!.filter(({ more }) => lists.Dept!.find(({ code }) => code === more.DeptCode)!.name === dept)

/** Whose document it is, or whom it is about. */
export const by = ({ code, more }: Item, whose = ''): Row => ({
  [whose + 'PersonCode']: code,
  [whose + 'DeptCode']: more.DeptCode,
})

/** One entry of each list, as the fields that hold their codes. */
export const oneOfEach = (names: string[], { one }: Random): Row =>
  Object.fromEntries(names.map(list => [list + 'Code', one(lists[list]!).code]))

/** So much of some goods, with what it costs, under the names that the documents have for it. */
export const amountOf = (goods: Row, quantity: number, price: number): Row => ({
  ...goods,
  ...{ Quantity: quantity, InQuantity: quantity, OutQuantity: quantity },
  VisualUnitQuantity: piecesOf(goods, quantity),
  ...{ InTaxPrice: price, InTaxMoney: rounded(quantity * price) },
})
