/*
 * Defines the goods that production centres, customers and factories send, and the bills by which
 * a centre takes them in or passes them on. `sent` builds the three kinds of incoming document;
 * `senders` maps the word in an action's name to one of them. For SNTransferIn, `receiving` wraps
 * the common actions so that a document can be looked up, read and turned into a stored bill in
 * one step. `weighed` works out weights and boxes wherever goods are received or sent in.
 */
import type { Actions, BillKind, Module } from '../firm.ts'
import type { Row } from '../answers.ts'
import { cite, goods, internal, stockBill, twoStates } from '../bills/shapes.ts'
import { goodsOf, goodsRow, named } from '../masters.ts'
import { rounded } from '../packages.ts'

/** What goods weigh, in kilograms, and how they are packed. */
function weighed({ Quantity, OutQuantity, InQuantity, UnitName, MatInCode }: Row): Row {
  // Takes the first of the three that is neither null nor undefined, so one function serves bills
  // that count in different columns.
  const quantity = Number(Quantity ?? OutQuantity ?? InQuantity)
  // Goods not counted in kilograms weigh 1 to 7 each, by their code. For code 10 that is 1 + 10 %
  // 7 = 4, so 120 pieces weigh 480 and fill 3 boxes of up to 50.
  return {
    NetWeightQuantity: UnitName === '千克' ? quantity : rounded(quantity * (1 + (Number(MatInCode) % 7))),
    NetMoistureRate: 0,
    PartBoxNumber: Math.ceil(quantity / 50),
  }
}

const decided = { '01': '待审核', '02': '已审核' }
const ofCentre = 'CompanyID ProductBranchCode ProductLineCode DeptCode PersonCode IngoingNatureCode Remark'

/** What others have sent, by the words of the actions that receive it. */
const senders = { ClientOut: 'SNClientOut', FactoryOut: 'SNFactoryOut', TransferOut: 'SNCentreOut' }

/**
 * `word` begins the keys of id, number and line. SNCentreOut passes Ingoing, so its id is
 * IngoingMainID where the other two have InOutMainID; code that handles all three has to ask the
 * book for the key.
 */
const sent = (title: string, prefix: string, header: string, word = 'InOut'): BillKind => ({
  title,
  prefix,
  id: word + 'MainID',
  number: word + 'Code',
  status: 'SentOut',
  states: twoStates,
  samples: 30,
  operations: 'KF52',
  choices: { EntrustBaccCode: 'Customer' },
  header: `${header} OperationTypeCode WareHouseCode EntrustBaccCode`,
  tables: goods(word + 'SubID', 'OutQuantity', {
    counted: 'once',
    fields: 'ShopStoreCode PRCTaskCode',
    worksOut: weighed,
  }),
})
const fetched =
  'CompanyID ProductLineCode DeptCode CountermanCode PersonCode PickAppriseCode ProjectCode Remark'

/** Whoever receives a document gets a bill of it, which is still to be submitted. */
const receiving: BillKind['also'] = (common, _, firm) => {
  const actions: Actions = {
    getOne(body, user) {
      const answer = common.getOne!(body, user)
      // Takes the barcode rows out under their common name and returns them as IngoingBarTable. In
      // each row the document's own values win over the master data, and the computed weights win
      // over both.
      const { InOutBarTable, ...tables } = answer.data as Record<string, Row[]>
      const IngoingBarTable = InOutBarTable!.map((row, place) => ({
        ...goodsRow(goodsOf(row.MatInCode)!),
        ...row,
        ...weighed(row),
        SequenceSubID: place + 1,
      }))
      return { ...answer, data: { ...tables, IngoingBarTable } }
    },
  }
  for (const [word, from] of Object.entries(senders)) {
    // The names have to match the actions that `cites` of SNTransferIn brings into `common`:
    // ClientOut gives ReferClientOut and ClientOutCreate.
    const [refer, create] = ['Refer' + word, word + 'Create']
    // Whatever their number is called, clients ask for it by the same key.
    actions[refer] = ({ IngoingCode, ...body }, user) =>
      common[refer]!({ ...body, [firm.book(from).kind.number]: IngoingCode }, user)
    actions[`get${word}One`] = ({ id }) => {
      // This `goodsOf` gives the lines of a document in the book and hides the imported one, which
      // finds goods by their code.
      const { find, headerRow, goodsOf } = firm.book(from)
      const document = find(id)
      return { code: 200, data: { MainTable: [headerRow(document)], SubTable: goodsOf(document).map(named) } }
    }
    actions[create] = (body, user) => {
      const id = body[firm.book(from).kind.id]
      // The common action only drafts the header and lines. They are numbered from 1 and passed to
      // Insert in the shape a client would send, with the lines as JSON text under `data`, so the
      // bill is stored by the same path as one typed in.
      const { MainTable, SubTable } = common[create]!({ id }, user).data as Record<string, Row[]>
      const data = SubTable!.map((line, place) => ({ ...line, IngoingSubID: String(place + 1) }))
      return common.Insert!({ map: MainTable![0], SubTable: JSON.stringify({ data }) }, user)
    }
  }
  return actions
}

/** Goods that production centres send to one another. */
export const sflc: Module = {
  id: '0613',
  name: '中心调拨',
  folder: 'SFLC',
  menu: {
    中心调入: {
      中心调入单: 'SNTransferIn',
      接收客户来料: 'SNTransferInReferClientOut',
      接收工厂来料: 'SNTransferInReferFactoryOut',
      接收中心来料: 'SNTransferInReferTransferOut',
    },
    中心调出: {
      中心调出单: 'SNTransferOut',
      选择单据调出: 'SNTransferOutReferPrivate',
      新建中心调出: 'SNTransferOutCreate',
    },
  },
  lists: { IngoingNature: ['出入性质', '中心调拨 来料加工 余料退回'] },
  bills: {
    SNClientOut: sent('客户来料单', 'KHL', fetched),
    SNFactoryOut: sent('工厂来料单', 'GCL', fetched),
    SNCentreOut: sent('中心来料单', 'ZXL', ofCentre + ' SendProductLineCode', 'Ingoing'),
    SNTransferIn: {
      title: '中心调入单',
      prefix: 'ZDR',
      id: 'IngoingMainID',
      number: 'IngoingCode',
      actionId: 'InOutMainID',
      status: 'TransferIn',
      states: decided,
      header: ofCentre + ' ProductTeamCode PartyEntryCode WareHouseCode',
      tables: goods('IngoingSubID', 'InQuantity', { counted: 'once', worksOut: weighed }),
      cites: Object.entries(senders).map(([word, from]) => cite(word, from)),
      also: receiving,
    },
    SNTransferOut: {
      ...stockBill,
      ...internal,
      title: '中心调出单',
      prefix: 'ZDC',
      status: 'PickingBack',
      states: decided,
      operations: 'KF52',
      header: internal.header + ' OperationTypeCode',
      tables: goods('InOutSubID', 'InQuantity'),
      cites: [
        {
          refer: 'ReferPrivate',
          create: 'IngoingCreate',
          from: 'SNTransferIn',
          measured: true,
          origin: { id: 'IngoingMainID', line: 'IngoingSubID', number: 'IngoingCode' },
        },
      ],
    },
  },
}
