/*
 * Checks what becomes of a form's dependent fields when the party they belong to is changed. A
 * stored bill is served and opened for correction, then parties are chosen and fields entered as a
 * user would, and the tests compare the values, the toasts and what the form still tells about
 * given fields. Ownership is chained: the account hangs on the payee, which mostly follows the
 * partner, while the carrier and its driver stand apart.
 */
import { beforeEach, expect, it } from 'vitest'
import { NONE } from '../../lib/choose'
import { loggedInPhone, serve, toasts } from '../../testing'
import type { Effect } from '../definitions/effects'
import { updates, type FormDefinition } from '../definitions/form'
import { belongingTo, mostly, picked, typed } from '../fields'
import { openForm } from '../testing'
import { when } from './effects'

beforeEach(() => void loggedInPhone())

const partner = picked('Bacc', '供应商', 'SupplierRef')
const [payee] = mostly(partner)(picked('TaxBacc', '开票单位', 'BaccRef'))
const reach = belongingTo(partner)(typed('Fax', '传真'), typed('Email', 'Email'), typed('PostCode', '邮编'))
/**
 * It belongs to the payee, so a new partner reaches it only if the payee changes along with him.
 */
const [account] = belongingTo(payee)(typed('BankAccountNumber', '账户'))
const carrier = picked('TrafficUnit', '承运单位', 'TrafficUnitRef')
const ofCarrier = belongingTo(carrier)(typed('DriverName', '司机姓名'))
const definition: FormDefinition = {
  title: '',
  corrects: '/X/getOne',
  header: [partner, payee, ...reach, account, carrier, ...ofCarrier],
  saves: updates('/X/Update'),
}

/**
 * The empty PostCode has nothing to lose: going from G1 to G2 clears Fax, Email and the account,
 * hence 3 in the toast.
 */
const ofG1 = { Fax: '1', Email: 'g1@example.com', PostCode: '', BankAccountNumber: '6222' }
async function correct(stored = {}, effects: Effect[] = []) {
  // The stored code ends in a space, yet choosing G1 must count as no change. What a test passes
  // as `stored` comes last and so wins.
  const main = { BaccCode: 'G1 ', BaccName: '甲', TaxBaccCode: 'G1', TaxBaccName: '甲', ...ofG1, ...stored }
  serve({ '/X/getOne': { code: 200, data: { MainTable: [main], SubTable: [] } } })
  const page = await openForm({ definition: { ...definition, effects } }, { id: '7' })
  return { ...page, deal: (code: string) => page.choose('BaccCode', { code, name: code }) }
}

it('leaves another partner nothing of the former one, who has it back when he is chosen again', async () => {
  const { form, deal, choose } = await correct()
  await deal('G1')
  expect([form.values, toasts()], 'the same one changes nothing').toMatchObject([ofG1, []])

  await deal('G2')
  const nothing = { Fax: '', Email: '', PostCode: '', BankAccountNumber: '' }
  expect(form.values).toMatchObject({ TaxBaccCode: 'G2', TaxBaccName: 'G2', ...nothing })
  expect(toasts()).toEqual(['已清空传真、账户等3项'])
  // The account is cleared too, but is not among the fields asked about here.
  expect(form.told(reach), 'where they stand').toBe('已清空传真、Email')

  await deal('G1')
  expect([form.values, form.told(reach)]).toMatchObject([{ TaxBaccCode: 'G1', ...ofG1 }, ''])
  await choose('BaccCode', NONE)
  expect(form.values, 'nobody is another one, too').toMatchObject({ TaxBaccCode: '', ...nothing })
})

it('says what another partner leaves open once all of his has come', async () => {
  const { deal } = await correct({}, [
    when(partner, async ({ write }) => {
      // The effect writes only after a pause, so the toast has to wait for it; otherwise it would
      // name Fax as well.
      await Promise.resolve()
      write({ Fax: '2' })
    }),
  ])
  await deal('G2')
  expect(toasts()).toEqual(['已清空Email、账户'])
})

it('keeps what the user has filled in, and asks him to look at it', async () => {
  const { form, deal, enter, choose } = await correct({ TaxBaccCode: 'G3' })
  // The payee now equals the partner, but by the user's own choice, so it stays at G1 and is to be
  // looked at.
  await choose('TaxBaccCode', { code: 'G1', name: '甲' })
  enter('Fax', '2')
  enter('Email', 'g2@example.com')
  // Back at its stored value, Email counts as untouched and is cleared with the partner.
  enter('Email', ofG1.Email)
  toasts()
  await deal('G2')
  expect(form.values).toMatchObject({ TaxBaccCode: 'G1', Fax: '2', Email: '' })
  expect(toasts()).toEqual(['已清空Email，请核对开票单位、传真'])
  enter('Email', 'g2@example.com')
  expect(form.told(reach)).toBe('请核对传真')
})

it('keeps those who have been named apart from the partner, and their accounts', async () => {
  const other = { TaxBaccCode: 'G3', TaxBaccName: '丙' }
  const { form, deal } = await correct(other)
  await deal('G2')
  expect(form.values).toMatchObject({ ...other, BankAccountNumber: '6222', Fax: '' })
})

it('goes on asking until a field is filled or right again, whatever else is chosen meanwhile', async () => {
  const { form, deal, enter, choose } = await correct({ TrafficUnitCode: 'T1', DriverName: '李' })
  enter('Fax', '2')
  await deal('G2')
  await choose('TrafficUnitCode', { code: 'T2', name: '乙' })
  expect(toasts().at(-1), 'what is new').toBe('已清空司机姓名')
  const told = () => form.told([...reach, ...ofCarrier])
  expect(told()).toBe('已清空Email、司机姓名，请核对传真')
  enter('DriverName', '王')
  // Fax 2 was entered while G1 was the partner, so with him back it needs no further look.
  await deal('G1')
  expect([told(), form.values]).toMatchObject(['', { Fax: '2', Email: 'g1@example.com', DriverName: '王' }])
})

it('gives each back what stood there with him, and nothing that was still to be looked at', async () => {
  const { form, deal, enter, choose } = await correct()
  const told = () => form.told([payee, ...reach, account])
  const theirs = () => [form.values.Fax, form.values.BankAccountNumber, told()]
  await deal('G2')
  enter('Fax', '2')
  enter('BankAccountNumber', '6333')
  await deal('G1')
  expect(theirs()).toEqual(['1', '6222', ''])
  // Email was never filled in for G2, so it is reported again although Fax and account return.
  await deal('G2')
  expect(theirs()).toEqual(['2', '6333', '已清空Email'])

  enter('Fax', '3')
  // A payee other than the partner stays through the changes that follow, and is not asked about.
  await choose('TaxBaccCode', { code: 'G4', name: 'G4' })
  toasts()
  await deal('G3')
  await choose('BaccCode', NONE)
  await deal('G5')
  expect([form.values, told()]).toMatchObject([
    { Fax: '3', TaxBaccCode: 'G4' },
    '已清空Email、账户，请核对传真',
  ])
  // Fax 3 was only carried along while G3 was chosen, so it does not become his and is still asked
  // about.
  await deal('G3')
  expect([form.values.Fax, told()]).toEqual(['3', '已清空Email、账户，请核对传真'])
  await deal('G4')
  await choose('TaxBaccCode', { code: 'G1', name: '甲' })
  await deal('G1')
  expect(theirs()).toEqual(['1', '6222', ''])
})
