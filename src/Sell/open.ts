import { about, amount, period, refer, typed, type Filter, type Pairs, type ReferDefinition } from '../kit'
import { company, unit } from '../bills/bill'
import { goodsAndSize } from '../bills/goods'
import { branch, material, materialSort } from '../bills/office'
import { customer, dept } from './sales'

/** Documents that wait for the next one in the chain of sales. */
interface Open extends Pick<ReferDefinition, 'title' | 'path' | 'sends' | 'makes'> {
  /** The keys of the documents begin with it. */
  word: string
  /** What their number is called. */
  number: string
  /** Further filters. */
  also?: Filter[]
}

const written = { 单据日期: 'BillDate' }

const open = (
  { word, number, also = [], ...page }: Open,
  told: Pick<ReferDefinition, 'id' | 'apart' | 'gives'>,
  shows: Pairs,
  more?: Pairs,
) =>
  refer({
    filters: [
      ...period('单据日期'),
      typed(word + 'Code', number),
      ...also,
      customer,
      dept,
      material,
      materialSort,
      unit,
      company,
    ],
    row: {
      title: `{RowNumberID} ${number}—{${word}Code}`,
      pairs: shows,
      more: { ...more, 部门: 'DeptName', ...branch },
    },
    many: true,
    ...told,
    ...page,
  })

/** Whole bills, each with all its goods. They are found by the customer's order, too. */
export function openBills(bills: Omit<Open, 'sends'>) {
  const also = bills.word === 'Order' ? [] : [typed('OrderCode', '订单号')]
  const sends = [
    'billDateStart',
    'billDateEnd',
    'DeptCode',
    'MaterialCode',
    'MaterialSortCode',
    'BusinessTypeID',
    'CompanyID',
    'BaccCode',
    'OrderCode',
    ...(also.length ? [bills.word + 'Code'] : []),
  ]
  return open(
    { also, sends, ...bills },
    { id: bills.word + 'MainID' },
    {
      ...written,
      客户: about('BaccName'),
      经办人: 'PersonName',
      ...(also.length && { 订单号: 'OrderCode' }),
    },
  )
}

/**
 * Single lines, as far as they have not been taken over yet. When the goods are `due` says more there than when somebody
 * has written them down.
 */
export function openLines({ due, ...lines }: Open & { due?: Pairs }) {
  const apart = `{${lines.word}MainID},{${lines.word}SubID}`
  return open(
    lines,
    { apart, gives: apart + ',{MayReferQuantity}' },
    {
      货品: about(goodsAndSize),
      数量: amount('{MayReferQuantity} {UnitName}'),
      ...(due ?? written),
      客户: 'BaccName',
    },
    { 货品编号: 'MaterialCode', ...(due && written), 经办人: 'PersonName' },
  )
}
