/*
 * Drives the pages for goods that go to an outside processor, from what is typed or cited to what
 * the server gets or the reader sees. A test first tells serve what to answer, then opens a page
 * through the testing kit, acts on its form or list, and reads the posted bodies, the last window
 * or the shown pairs. serve has to come before the page is opened, as the answers are needed while
 * it loads or goods are added.
 */
import { beforeEach, expect, it } from 'vitest'
import type { BillLine, DetailsDefinition } from '../kit'
import { told, type Pairs } from '../kit/show'
import { definitionOf, openDetails, openForm, openRefer } from '../kit/testing'
import { windows } from '../lib/windows'
import { loggedInPhone, serve } from '../testing'
import {
  KFDelegateOutCiteCreate,
  KFDelegateOutCreate,
  KFDelegateOutDetails,
  KFDelegateOutReferTrustSend,
} from './KFDelegateOut'

// vitest runs a function returned from this hook as clean-up, so void keeps the result of the
// login away from it.
beforeEach(() => void loggedInPhone())

it('sends what goes to a processor without prices, and by its quantity where it is counted in pieces', async () => {
  // Half a piece at 5 KG each gives the 2.5000 expected below. PurchasePrice is 4 so that the
  // zeros sent as FactPrice and OutMoney show that it is ignored.
  const goods = { MatInCode: 'A ', UnitCode: 'KG', UnitBaseRate: 5, IsExistVisualUnit: 1, PurchasePrice: 4 }
  const server = serve({ '/admin/getMaterial_Cg_JudgeReturn': { code: 200, rows: [goods] } })
  const { form, add, choose, line: at } = await openForm(KFDelegateOutCreate)
  await add(['A'])
  at(0).type('VisualUnitQuantity', '0.5')
  const chosen = { WareHouseCode: 'W1', BusinessTypeID: 'B1', TrustNatureCode: '01' }
  Object.assign(form.values, chosen)
  // Two choices are needed: the first finds BaccCode blank and fills it, while the second shows
  // that a supplier equal to the old processor moves on with him. After one choice, filling blanks
  // alone would pass.
  for (const code of ['G1', 'G2']) await choose('TrustBaccCode', { code, name: '' })
  await form.insert()

  const [{ map, SubTable } = {}] = server.bodies('/KFDelegateOut/Insert')
  expect(map).toMatchObject({ ...chosen, GenerationTypeNumber: 'ManuallyCreate', TrustSendCode: '' })
  expect(map, 'found by who processes the goods').toMatchObject({ TrustBaccCode: 'G2', BaccCode: 'G2' })
  // toMatchObject overlooks additional keys, so the count is what catches a header field that was
  // added or lost.
  expect(Object.keys(map as object)).toHaveLength(27)
  const nothing = Object.fromEntries(
    ['TrustSend', 'TrustOrder', 'Contract'].flatMap(document =>
      ['MainID', 'SubID', 'Code'].map(key => [document + key, '']),
    ),
  )
  // Compared as JSON text, so the order of these spreads counts, and so does the type: 0, '' and '
  // ' are not interchangeable. The pieces go out as 0 although 0.5 was typed, because counted has
  // always: 0.
  const line = {
    ...{ InOutSubID: '1', MatInCode: 'A', UnitCode: 'KG', UnitBaseRate: '5', OutQuantity: '2.5000' },
    ...{ RemarkSub: '', IsExistVisualUnit: '1', VisualUnitCode: ' ', VisualUnitBaseRate: ' ' },
    ...{ VisualUnitQuantity: 0, LocationCode: '', ProductNumber: '', ProductDate: '', InvalidityDate: '' },
    ...{ ProjectCode: '', IsReferCreate: 0, ...nothing, FactPrice: 0, OutMoney: 0, TaxRate: '' },
    ...{
      InOutMainID: '',
      NetWeightQuantity: 0,
      NetMoistureRate: 0,
      ComMoistureRate: 0,
      ComWeightQuantity: 0,
    },
    ...{ PartBoxNumber: '0.0000', TrustOrderRawID: ' ', TrustNatureCode: ' ' },
    ...{ ApplyDeptCode: '', ApplyPersonCode: '' },
  }
  expect(SubTable, 'in this order').toBe(JSON.stringify({ title: '', data: [line] }))
})

it('takes over who sends the goods, and lets the user say how they are processed', async () => {
  const told = { DeptCode: 'D9', TrustNatureCode: '01', Fax: '5', TrustSendCode: 'WF7' }
  const known = { WareHouseCode: 'W1', BusinessTypeID: 'B1' }
  const server = serve({
    '/KFDelegateOut/TrustSendCreate': {
      code: 200,
      data: {
        MainTable: [{ ...told, ...known, TrustBaccCode: 'G1' }],
        SubTable: [{ MatInCode: 'A' }],
      },
    },
    '/admin/getBusinessTypeHelp': {
      code: 200,
      rows: [{ BusinessTypeID: 'B1', BusinessTypeName: '一部', CompanyID: '02', CompanyName: '二厂' }],
    },
  })
  const { form, choose } = await openForm(KFDelegateOutCiteCreate, { id: '7', code: '1' })
  // The document names neither: the company is that of unit B1 in the served help, and BaccCode is
  // copied from TrustBaccCode because suppliesToo also runs on 'loaded'.
  expect(form.values, 'what follows from the unit and the processor').toMatchObject({
    CompanyID: '02',
    BaccCode: 'G1',
  })
  await choose('TrustBaccCode', { code: 'G2', name: '' })
  await form.insert()
  // The document says '01', yet the form asks for the nature of the processing: it is not taken
  // over, and this insert is refused.
  expect(form.state.fault).toMatchObject({ message: '请填写委外性质' })
  form.values.TrustNatureCode = '02'
  await form.insert()
  // The first body must already hold '02', which also proves that the refused insert sent nothing.
  const [{ map } = {}] = server.bodies('/KFDelegateOut/Insert')
  expect(map).toMatchObject({ ...told, ...known, PersonCode: '', TrustNatureCode: '02', Fax: '', id: '7' })
  expect(map, 'found by who processes the goods').toMatchObject({ TrustBaccCode: 'G2', BaccCode: 'G2' })
})

it('tells no pieces, boxes or money of a bill that keeps none', async () => {
  // Zero comes as a number and as text; '0.0000' is truthy in JavaScript, so hiding these needs a
  // numeric test and not mere truthiness.
  const none = { VisualUnitQuantity: '0.0000', PartBoxNumber: 0, PurchaseMoney: '0.00' }
  const SubTable = [{ MaterialCode: 'A', InQuantity: '2.5000', ...none }]
  serve({ '/KFDelegateOut/getOne': { code: 200, data: { MainTable: [{}], SubTable } } })
  const { details, definition } = await openDetails(KFDelegateOutDetails, { InOutMainID: '7' })
  const [goods] = definition.sections as { line: BillLine }[]
  expect(told(goods!.line.pairs, SubTable[0]!).map(({ label }) => label)).toEqual(['编码', '数量'])
  expect(details.totals.value).toEqual([{ label: '数量', value: '2.5' }])
})

// Either prefix must lead to the same window: the number 7 becomes the text '7', and code '1' is
// the one under which cite finds its TrustSendCreate action.
it.each(['TrustSend', 'Invoice'])('makes a bill of a document whose keys begin with %s', async word => {
  const rows = [{ [word + 'MainID']: 7, [word + 'Code']: 'WF7' }]
  serve({ '/KFDelegateOut/ReferTrustSend': { code: 200, rows } })
  const { refer } = await openRefer(KFDelegateOutReferTrustSend)
  refer.marks.mark(refer.list.pages[0]![0]!)
  refer.getCheckBoxValues()
  expect(windows.at(-1)!.info).toEqual({ id: '7', code: '1' })
})

// The counterpart of choosing the processor twice: G1 is named as supplier beforehand, so BaccCode
// is neither blank nor equal to the processor and has to stay.
it('keeps a supplier who does not process the goods', async () => {
  const { form, choose } = await openForm(KFDelegateOutCreate)
  await choose('BaccCode', { code: 'G1', name: '' })
  await choose('TrustBaccCode', { code: 'G2', name: '' })
  expect(form.values).toMatchObject({ BaccCode: 'G1', TrustBaccCode: 'G2' })
})

// The same name is told once, different names get a label each, and without a processor the
// supplier's name stands under 委外单位 and is not repeated as 供应商.
it.each([
  [{ TrustBaccName: '江平', BaccName: '江平' }, ['委外单位 江平']],
  [{ TrustBaccName: '江平', BaccName: '华宇' }, ['委外单位 江平', '供应商 华宇']],
  [{ BaccName: '华宇' }, ['委外单位 华宇']],
])('names the supplier of a bill where somebody else processes the goods: %o', (names, expected) => {
  const { header } = definitionOf<DetailsDefinition>(KFDelegateOutDetails)
  const named = told(header as Pairs, names).filter(({ flag }) => !flag)
  expect(named.map(({ label, value }) => `${label} ${value}`)).toEqual(expected)
})
