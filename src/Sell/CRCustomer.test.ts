import { beforeEach, expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import type { Page } from '../lib/pages'
import type { Extras } from '../lib/windows'
import { loggedInPhone, openPage, serve, toasts } from '../testing'
import { CRCustomerPersonCreate, CRCustomerUpdate } from './CRCustomer'
import { CRCustomerTouchCreate } from './CRCustomerTouch'

/** Opens a form above the customer's page. */
async function start(page: Page, handlers = {}, info: Extras = {}) {
  const server = serve(handlers)
  const opener = openPage('Sell/CRCustomerDetails', { CustomerID: '7' })
  return { server, ...(await openForm(page, info, opener.openNew('Form', info)!)) }
}

// The void drops the result, because Vitest would take a returned function for a cleanup.
beforeEach(() => void loggedInPhone())

it('notes a follow-up of whom its page was opened for, also when the server proposes nothing', async () => {
  const proposed = { CustomerID: '7', RelatedID: '3', RelatedName: '姜文涛', PersonCode: 'P9' }
  const answers = [
    { code: 200, data: { MainTable: [proposed] } },
    { code: 500, message: '没有权限' },
  ]
  // Each round serves anew, so index 0 is that round's own request. The toasts, by contrast,
  // gather over both rounds.
  for (const answer of answers) {
    const info = { CustomerID: '7', RelatedID: '3' }
    const { server, form } = await start(
      CRCustomerTouchCreate,
      { '/CRCustomerTouch/Initialize': answer },
      info,
    )
    expect(server.bodies('/CRCustomerTouch/Initialize')).toMatchObject([info])
    const day = '2026-03-05'
    const typed = { ContactCategoryCode: '1', ContactWayCode: '2', TouchTxt: '样机 ' }
    Object.assign(form.values, { ...typed, TouchTime: day, NextContactTime: day })
    await form.insert()
    // Comparing entries instead of an object also pins the order of the keys. Without a proposal
    // the salesperson is sent empty, while CustomerID and RelatedID still come from the info. The
    // blank after 样机 is kept.
    expect(Object.entries(server.bodies('/CRCustomerTouch/Insert')[0]!.map!)).toEqual([
      ['CustomerID', '7'],
      ['TouchID', ''],
      ['TouchTime', day],
      ['RelatedID', '3'],
      ['ContactCategoryCode', '1'],
      ['ContactWayCode', '2'],
      ['PersonCode', answer.data ? 'P9' : ''],
      ['TouchTxt', '样机 '],
      ['Remark', ''],
      ['NextContactTime', day],
    ])
  }
  expect(toasts()).toEqual(['新增完成!', '没有权限', '新增完成!'])
})

// The first form fails if its opening request is cut off; the second is ready regardless. After
// the handler is replaced, begin asks again, and both take P9 from the answer.
it.each([
  ['a follow-up without its salesperson', CRCustomerTouchCreate, '/CRCustomerTouch/Initialize', 'failed'],
  ['a person of whom all is typed', CRCustomerPersonCreate, '/CRCustomerPerson/Initialize', 'ready'],
])('begins %s only where the server has answered, if ever it is saved', async (_, page, path, stage) => {
  const cut = () => Promise.reject(new Error('cut'))
  const { server, form } = await start(page, { [path]: cut }, { CustomerID: '7', RelatedID: '3' })
  expect(form.state.stage).toBe(stage)
  server.handlers[path] = { code: 200, data: { MainTable: [{ PersonCode: 'P9' }] } }
  await form.begin()
  expect([form.state.stage, form.values.PersonCode]).toEqual(['ready', 'P9'])
})

it('changes the person that it is handed, and asks for nothing', async () => {
  const person = { CustomerID: '7', RelatedName: '姜文涛', SexCode: '01 ', QQNumber: '10' }
  // RelatedID is handed over as a number but expected as the text '3'. SexName serves display and
  // isn't among the keys that are sent.
  const info = { ...person, RelatedID: 3, SexName: '男' }
  const { server, form } = await start(CRCustomerPersonCreate, {}, { info })
  form.values.TeleMobile = '139'
  await form.insert()
  expect(server.calls.filter(({ path }) => !path.endsWith('Help')).map(({ path }) => path)).toEqual([
    '/CRCustomerPerson/Update',
  ])
  const { map } = server.bodies('/CRCustomerPerson/Update')[0]!
  expect(map).toMatchObject({ ...person, RelatedID: '3', TeleMobile: '139', Email: '' })
  // Nineteen keys: the two carried ids and seventeen fields to fill in. The three unsent fields at
  // the top of the form don't count, so a field added to the form changes this number.
  expect([Object.keys(map!).length, toasts()]).toEqual([19, ['修改完成!']])
})

it('leaves a customer the business unit, gives one to whom it lacks, and takes the city with its province', async () => {
  const stored = {
    CustomerID: '7',
    CustomerCode: 'K1  ',
    ProvinceCode: '04',
    ProvinceName: '山东',
    CityCode: '0401',
    CityName: '青岛',
  }
  const open = (more: object) =>
    start(CRCustomerUpdate, {
      '/CRCustomer/getOne': { code: 200, data: { MainTable: [{ ...stored, ...more }] } },
    })
  // A unit made up of blanks counts as missing just like null, so the field stays editable for
  // both.
  for (const [BusinessTypeID, editable] of [
    ['B01', false],
    ['    ', true],
    [null, true],
  ]) {
    const { form, field } = await open({ BusinessTypeID })
    expect(!!form.asGiven(field('BusinessTypeID')).editor).toBe(editable)
  }

  // Choosing 04 again, the stored province, leaves the city alone; only the change to 05 empties
  // its code and name.
  const { form, choose } = await open({})
  const chooseCode = (key: string, code: string) => choose(key, { code, name: code })
  expect(form.values.CustomerCode, 'nobody types behind blanks').toBe('K1')
  await chooseCode('RegionCode', '02')
  await chooseCode('ProvinceCode', '04')
  expect(form.values).toMatchObject({ CityCode: '0401', CityName: '青岛' })
  await chooseCode('ProvinceCode', '05')
  expect(form.values).toMatchObject({ ProvinceCode: '05', CityCode: '', CityName: '' })
})
