import { beforeEach, expect, it } from 'vitest'
import { openDetails, openForm } from '../kit/testing'
import type { Page } from '../lib/pages'
import { windows, type Extras } from '../lib/windows'
import { answerDialog, comeBack, later, loggedInPhone, openPage, serve, settle, toasts } from '../testing'
import { CRCustomerDetails, CRCustomerPersonCreate, CRCustomerUpdate } from './CRCustomer'
import { CRCustomerTouchCreate } from './CRCustomerTouch'

/** Opens a form above the customer's page. */
async function start(page: Page, handlers = {}, info: Extras = {}) {
  const server = serve(handlers)
  const opener = openPage('Sell/CRCustomerDetails', { CustomerID: '7' })
  return { server, ...(await openForm(page, info, opener.openNew('Form', info)!)) }
}

beforeEach(() => void loggedInPhone())

it('notes a follow-up of whom its page was opened for, also when the server proposes nothing', async () => {
  const proposed = { CustomerID: '7', RelatedID: '3', RelatedName: '姜文涛', PersonCode: 'P9' }
  const answers = [
    { code: 200, data: { MainTable: [proposed] } },
    { code: 500, message: '没有权限' },
  ]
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

it('changes the person that it is handed, and asks for nothing', async () => {
  const person = { CustomerID: '7', RelatedName: '姜文涛', SexCode: '01 ', QQNumber: '10' }
  const info = { ...person, RelatedID: 3, SexName: '男' }
  const { server, form } = await start(CRCustomerPersonCreate, {}, { info })
  form.values.TeleMobile = '139'
  await form.insert()
  expect(server.calls.filter(({ path }) => !path.endsWith('Help')).map(({ path }) => path)).toEqual([
    '/CRCustomerPerson/Update',
  ])
  const { map } = server.bodies('/CRCustomerPerson/Update')[0]!
  expect(map).toMatchObject({ ...person, RelatedID: '3', TeleMobile: '139', Email: '' })
  expect([Object.keys(map!).length, toasts()]).toEqual([19, ['修改完成!']])
})

it('opens a person whose change is still on its way only when that has ended, and any other at once', async () => {
  const slow = later()
  const [person, other] = [3, 4].map(RelatedID => ({ info: { RelatedID, RelatedName: '姜文涛' } }))
  const { form } = await start(
    CRCustomerPersonCreate,
    { '/CRCustomerPerson/Update': () => slow.promise },
    person,
  )
  const saving = form.insert()
  await settle()
  windows.at(-1)!.back()
  const stageOf = async (info?: Extras) => (await start(CRCustomerPersonCreate, {}, info)).form.state
  const [again, beside] = [await stageOf(person), await stageOf(other)]
  expect([again.stage, beside.stage]).toEqual(['loading', 'ready'])
  slow.answer({ code: 200 })
  await saving
  await settle()
  expect(again.stage).toBe('ready')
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
  for (const [BusinessTypeID, editable] of [
    ['B01', false],
    ['    ', true],
    [null, true],
  ]) {
    const { form, field } = await open({ BusinessTypeID })
    expect(!!form.asGiven(field('BusinessTypeID')).editor).toBe(editable)
  }

  const { form, choose } = await open({})
  const chooseCode = (key: string, code: string) => choose(key, { code, name: code })
  expect(form.values.CustomerCode, 'nobody types behind blanks').toBe('K1')
  await chooseCode('RegionCode', '02')
  await chooseCode('ProvinceCode', '04')
  expect(form.values).toMatchObject({ CityCode: '0401', CityName: '青岛' })
  await chooseCode('ProvinceCode', '05')
  expect(form.values).toMatchObject({ ProvinceCode: '05', CityCode: '', CityName: '' })
})

it('shows the new customer in the place of the one beside whom it was made', async () => {
  const server = serve({
    '/CRCustomer/getOne': ({ id }: { id: string }) => ({
      code: 200,
      data: { MainTable: [{ CustomerID: id }] },
    }),
  })
  const window = openPage('Sell/CRCustomerDetails', { CustomerID: '7' })
  const show = () => openDetails(CRCustomerDetails, window.info, window)
  const { details: first, definition } = await show()
  const door = definition.opens!.find(({ turns }) => turns)!
  for (const answer of [undefined, '']) {
    void first.open(door, first.header.value)
    await comeBack(answer)
  }
  expect([window.info, window.round]).toEqual([{ CustomerID: '7' }, 0])

  void first.open(door, first.header.value)
  await comeBack('8')
  expect([window.info, window.round, windows.at(-1)]).toEqual([{ CustomerID: '8' }, 1, window])
  const { details: second } = await show()
  void second.run(definition.actions[0]!)
  await answerDialog(0)
  expect(server.bodies('/CRCustomer/Delete')).toMatchObject([{ CustomerID: '8' }])
})
