/*
 * Plays the server for documents on their way through approval and for contracts with a life of
 * their own. createDesk finds the controller in a path, fills its folder on first use and keeps
 * the actions, so decisions last as long as the desk. Both sorts share createFolder, but an
 * approver's document takes its status from its road, while a contract's status stands in a
 * separate map.
 */
import { paged, Refusal, text, type Answer, type Row } from '../answers.ts'
import { matching } from '../bills/book.ts'
import type { Bill } from '../bills/kinds.ts'
import { personName, sampleBills } from '../bills/samples.ts'
import { itemOf, named } from '../masters.ts'
import { random } from '../random.ts'
import type { User } from '../users.ts'
import { contracts, papers, type PaperKind } from './kinds.ts'
import { createRoad, type Road } from './road.ts'

type Actions = Record<string, (body: Row, user: User) => Answer>

interface Paper extends Bill {
  road: Road
}

/**
 * The same object answers every successful step, so nobody may write to it.
 */
const done: Answer = { code: 200 }
const SAMPLES = 45

/** All documents of a kind, each somewhere on its way. */
function createFolder(name: string, kind: PaperKind) {
  const chances = random(name)
  const { more } = kind
  const bills = sampleBills(name, {
    ...kind,
    status: '',
    tabs: { submitted: '' },
    required: [],
    quantity: 'Quantity',
    samples: SAMPLES,
  })
  const all = bills.map((bill): Paper => {
    // Lines are numbered from 1 within each document, so a line id is unique only together with
    // its document.
    const lines = bill.lines.map((line, place) => ({ ...line, [kind.lineId]: place + 1 }))
    // The kind sees the lines already numbered and may replace them, add header fields or bring
    // further tables. Without more the sample stays as it is.
    const own = more?.({ ...bill, lines }, chances)
    return {
      ...bill,
      header: { ...bill.header, ...own?.header },
      lines: own?.lines ?? lines,
      tables: own?.tables ?? {},
      road: createRoad(bill.id, chances),
    }
  })

  // The road's status is spread last and wins over header fields of the same name.
  const headerRow = ({ id, header, road }: Paper): Row => ({
    ...named(header),
    [kind.id]: id,
    MakerName: personName(header.Maker),
    CheckerName: personName(header.Checker),
    ...road.status(),
  })

  return {
    all,
    headerRow,
    // Throws instead of returning nothing, so the actions can use the result without a check.
    find(id: unknown) {
      const paper = all.find(paper => paper.id === text(id))
      if (!paper) throw new Refusal(`${kind.title}不存在或已被删除`)
      return paper
    },
    /** One page of the documents with a status, numbered through. */
    list: (papers: Paper[], body: Row) =>
      paged(matching(papers, body) as Paper[], body.page, paper => ({
        RowNumberID: papers.indexOf(paper) + 1,
        ...headerRow(paper),
      })),
    // Rows are made anew for each answer. A kind's own tables come last and would replace one of
    // these three if they had its name.
    content: (paper: Paper): Answer => ({
      code: 200,
      data: {
        MainTable: [headerRow(paper)],
        SubTable: paper.lines.map(named),
        FlowApproveTable: paper.road.rows(),
        ...paper.tables,
      },
    }),
  }
}

/**
 * Codes are filled up with spaces to four characters, so 01 is sent as "01" and two spaces.
 */
const counted = (word: string, codes: string[], countOf: (code: string) => number): Answer => ({
  code: 200,
  data: codes.map(code => ({
    [word + 'StatusCode']: code.padEnd(4),
    [word + 'StatusCount']: countOf(code),
  })),
})

// --- the approver's desk -----------------------------------------------------------------------------

const TABS = ['01', '02', '03', '04']
const codeOf = ({ road }: Paper) => text(road.status().ApprovalStatusCode)

function deciding(name: string, kind: PaperKind): Actions {
  const folder = createFolder(name, kind)
  // Filtered afresh on each call, so a document changes tabs as soon as its road has moved.
  const withStatus = (code: string) => folder.all.filter(paper => codeOf(paper) === code)

  const getOne = (body: Row) => folder.content(folder.find(body.id))
  function approval(body: Row, user: User) {
    folder.find(body.id).road.approve(body, user.name)
    return done
  }
  function recall(body: Row) {
    folder.find(body.id).road.recall()
    return done
  }
  // Makes three actions for each word, such as getEMOne, approvalEM and RecallEM.
  const ofSupplements = ['EM', 'EX', 'ET', 'EY'].map(word => {
    // Checks the beginning of the document's own number, so an EM action refuses an EX supplement.
    const own = ({ id }: Row) => {
      if (!text(folder.find(id).header.BillCode).startsWith(word)) throw new Refusal('补充协议的类型不符')
    }
    return {
      // The comma runs the check first; if it throws, the document is neither shown nor changed.
      [`get${word}One`]: (body: Row) => (own(body), getOne(body)),
      [`approval${word}`]: (body: Row, user: User) => (own(body), approval(body, user)),
      [`Recall${word}`]: (body: Row) => (own(body), recall(body)),
    }
  })

  // Supplements get the actions by type in place of getOne. Their kind is recognised as the same
  // object, so a copy of it would get the plain getOne.
  return {
    getStatusDetail: () => counted('Approval', TABS, code => withStatus(code).length),
    getList: body => folder.list(withStatus(text(body.ApprovalStatusCode)), body),
    ...(kind === papers.PHAllContractSupplement ? Object.assign({}, ...ofSupplements) : { getOne }),
    approval,
    recall,
  }
}

// --- the life of a contract --------------------------------------------------------------------------

const STATES = { '01': '待提交', '02': '审批中', '03': '待生效', '04': '执行中', '05': '已结案' }

/** Which action leads from which status to which. */
const ways: Record<string, [from: string, to: string, refusal: string]> = {
  Check: ['01', '04', '合同已审核，不能重复审核'],
  Abandon: ['02', '01', '合同未在审批中，不能弃审'],
  InureSubmit: ['04', '05', '合同已生效或尚未审核'],
  InureCancel: ['05', '04', '合同尚未生效，不能撤销'],
}

function keeping(name: string, kind: PaperKind): Actions {
  const folder = createFolder(name, kind)
  const { one } = random(name + 'Status')
  // Keyed by the paper objects, which stay the same for the life of the folder. Each starts in one
  // of the five states by chance.
  const status = new Map(folder.all.map(paper => [paper, one(Object.keys(STATES))]))
  const withStatus = (code: string) => folder.all.filter(paper => status.get(paper) === code)
  const statusOf = (paper: Paper): Row => {
    const code = status.get(paper)!
    return { ContractStatusCode: code.padEnd(4), ContractStatusName: STATES[code as keyof typeof STATES] }
  }
  const steps = Object.entries(ways).map(([action, [from, to, refusal]]) => [
    action,
    ({ id }: Row) => {
      const paper = folder.find(id)
      // Refuses before anything is written. Check takes a contract from 01 to 04; a second Check
      // finds 04 instead of 01 and throws its refusal.
      if (status.get(paper) !== from) throw new Refusal(refusal)
      status.set(paper, to)
      return done
    },
  ])

  return {
    getStatusDetail: () => counted('Contract', Object.keys(STATES), code => withStatus(code).length),
    getList(body) {
      const page = folder.list(withStatus(text(body.ContractStatusCode)), body)
      // The paged rows carry no paper, so each is found again by its id to add the contract's
      // status.
      return { ...page, rows: page.rows!.map(row => ({ ...row, ...statusOf(folder.find(row[kind.id])) })) }
    },
    getOne({ id }) {
      const paper = folder.find(id)
      const answer = folder.content(paper)
      // The row was made for this answer alone, so adding the status does not touch the stored
      // paper.
      Object.assign((answer.data as { MainTable: Row[] }).MainTable[0]!, statusOf(paper))
      return answer
    },
    OverviewDetail: ({ id }) => ({
      code: 200,
      data: {
        OverviewDetailTable: folder.find(id).lines.map(line => ({
          OverviewDetail: `${text(line.MaterialName)} ${text(line.Quantity)}${text(itemOf('UnitCode', line.UnitCode)?.name)}`,
        })),
      },
    }),
    ...Object.fromEntries(steps),
  }
}

/** Contracts and everything that waits for an approver; a folder is filled when somebody first opens it. */
export function createDesk() {
  // Filled per controller. Building the actions again would draw new samples and lose every
  // decision made so far.
  const open = new Map<string, Actions>()

  function actionsOf(controller: string) {
    // The word between LC and Contract is the key into contracts; for any other controller it
    // stays undefined and only papers can match.
    const [, word] = /^LC(\w+)Contract$/.exec(controller) ?? []
    const contract = word && contracts[word as keyof typeof contracts]
    const paper = papers[controller]
    if (!contract && !paper) return undefined
    // A controller found in contracts is treated as a contract even if papers knows it too.
    const actions = open.get(controller) ?? (contract ? keeping : deciding)(controller, (contract || paper)!)
    open.set(controller, actions)
    return actions
  }

  return {
    /** The action under a path, such as /PHBuyOrder/getList. */
    action(path: string) {
      // The leading slash gives an empty first part, which is skipped: /PHBuyOrder/getList yields
      // PHBuyOrder and getList.
      const [, controller = '', action = ''] = path.split('/')
      return actionsOf(controller)?.[action]
    },
    /** How many documents the list under a page would have its user approve. */
    waitingOn(page: string) {
      const name = page.split('/').at(-1)!
      // Leaves before a folder is filled, so asking about a page that has nothing to approve costs
      // nothing and gives 0.
      if (!papers[name]) return 0
      // The counts depend on neither body nor user, so empty ones will do.
      const counts = actionsOf(name)!.getStatusDetail!({}, {} as User).data as Row[]
      // The first count belongs to 01, the first of TABS; another order there would change what is
      // counted as waiting.
      return Number(counts[0]!.ApprovalStatusCount)
    },
  }
}
