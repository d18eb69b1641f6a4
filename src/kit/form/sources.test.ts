/*
 * Checks which date a bill carries when its form stays open past midnight. The clock is set to the
 * evening, the form is opened, and the clock then jumps to the morning before the page is looked
 * at again or saved. A proposed date moves on, while a stored or chosen one stays.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { loggedInPhone, serve, settle } from '../../testing'
import { inserts, updates, type Enclosed, type FormDefinition } from '../definitions/form'
import { dated } from '../fields'
import { openForm } from '../testing'
import { byNow, byToday } from './sources'

/**
 * Months count from 0, so this is 31 January and MORNING is 1 February at 7:05, written '7:5'
 * without zeros.
 */
const EVENING = new Date(2027, 0, 31, 23, 58)
const MORNING = new Date(2027, 1, 1, 7, 5)

const header = [dated('BillDate', '单据日期', 'never empty')]
const create: FormDefinition = { title: '', header, sources: byToday, saves: inserts('/X/Save', 'close') }
const update: FormDefinition = { title: '', header, corrects: '/X/getOne', saves: updates('/X/Save') }
const servers = {
  '/X/Save': { code: 200 },
  '/X/getOne': { code: 200, data: { MainTable: [{ BillDate: '2027-01-31' }] } },
}

beforeEach(() => {
  loggedInPhone()
  // Fakes nothing but Date, so timers and promises run as usual while the form opens.
  vi.useFakeTimers({ toFake: ['Date'], now: EVENING })
  return () => void vi.useRealTimers()
})

type Opened = Awaited<ReturnType<typeof openForm>>
// The last case chooses the very date that was proposed, so comparing values cannot tell them
// apart: the choice itself must count.
it.each<[string, FormDefinition, string, ((form: Opened) => unknown)?]>([
  ['one that the page has proposed', create, '2027-02-01'],
  ['one with the time of day', { ...create, sources: byNow }, '2027-02-01 7:5'],
  ['one that is proposed anew on a stored bill', { ...update, sources: byToday }, '2027-02-01'],
  ['one that is stored', update, '2027-01-31'],
  ['the same, chosen by the user', create, '2027-01-31', ({ choose }) => choose('BillDate', '2027-01-31')],
])('dates a bill that was open overnight: %s', async (_, definition, expected, does) => {
  const server = serve(servers)
  const opened = await openForm({ definition }, { id: '1' })
  await does?.(opened)
  vi.setSystemTime(MORNING)
  opened.window.entries!.lookAgain!()
  expect(opened.form.values.BillDate, 'looked at again').toBe(expected)
  await opened.form.insert()
  expect(server.bodies('/X/Save')).toMatchObject([{ map: { BillDate: expected } }])
})

it('saves a bill once that is finished after midnight', async () => {
  const server = serve(servers)
  // A text means that the photos were not stored, and undefined that they were.
  const store = vi.fn(() => Promise.resolve<string | undefined>('图片没有上传'))
  const photos = { ready: () => Promise.resolve(), tables: () => ({}), unsaved: () => false, store }
  const encloses = () => photos as Partial<Enclosed> as Enclosed
  const { form } = await openForm({ definition: { ...create, encloses } })
  await form.insert()
  vi.setSystemTime(MORNING)
  store.mockResolvedValue(undefined)
  await form.insert()
  await settle()
  expect(store).toHaveBeenCalledTimes(2)
  // The bill went out with the first insert; the second one stores just the photos, so there is
  // one request, dated the evening.
  expect(server.bodies('/X/Save')).toMatchObject([{ map: { BillDate: '2027-01-31' } }])
})
