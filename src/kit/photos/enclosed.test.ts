/*
 * Runs a form with enclosed photos against served answers and checks what is uploaded, in which
 * order, and what the user is told. A test opens a form for a new bill (create) or an existing one
 * (update), encloses photos, saves, and reads the requests back through sent. Handlers can be
 * replaced while the form is open, so a request may fail at first and succeed on a later save. A
 * photo that was refused stays on the form and goes again with the next save.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Row } from '../../lib/server'
import { forgetLogin } from '../../lib/user'
import { phone } from '../../platform'
import { answerDialog, later, loggedInPhone, logIn, serve, settle } from '../../testing'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { remark } from '../fields'
import { openForm } from '../testing'
import type { EnclosedPhotos } from './enclosed'
import { photos } from '.'

const ACTION = '/admin/BX_ReimburseApply_'
const create: FormDefinition = {
  title: '',
  header: [remark('Remark', '备注')],
  encloses: photos('电子发票'),
  saves: inserts('/X/Insert', 'again'),
}
const update = { ...create, corrects: '/X/getOne', saves: updates('/X/Update') }

// Vitest would take a function returned from this hook for a clean-up to run after the test; void
// returns nothing.
beforeEach(() => void loggedInPhone())

async function open(definition: FormDefinition, handlers: Record<string, unknown>) {
  const server = serve(handlers)
  const opened = await openForm({ definition }, { id: '7' })
  // Photo requests carry their fields as JSON text in datas, so each has to be parsed before it
  // can be compared.
  const sent = (action: string) =>
    server.bodies(ACTION + action).map(({ datas }) => JSON.parse(String(datas)) as Row)
  const enclosed = opened.form.enclosed as unknown as EnclosedPhotos
  return { ...opened, enclosed, server, sent }
}

it('are stored after the bill, which is saved once, and only those again that are left', async () => {
  // Used up one by one, and only by second.jpg, since shift runs only where the name matches. The
  // second refusal has its code as the text '200' and still has to count as a failure.
  const refused = [
    { code: 500, message: '存储已满' },
    { code: '200', message: '稍后再传' },
  ]
  const { server, form, window, enclose, save, sent } = await open(create, {
    [ACTION + 'UpPhoto2']: ({ datas }: Row) =>
      (String(datas).includes('second') && refused.shift()) || { code: 200 },
  })
  await enclose('first.jpg', 'second.jpg', 'third.jpg')
  for (const reason of ['存储已满', '稍后再传']) {
    const failure = '单据保存成功！图片上传失败！\n' + reason
    expect(await save()).toEqual([failure])
    expect([form.unsaved.state.left, window.round]).toEqual([failure, 0])
    window.backKey()
    expect(await answerDialog(0)).toMatch(/单据已经保存.*图片.*确定离开吗/)
  }
  expect(await save()).toEqual(['创建成功!'])
  expect([window.round, server.bodies('/X/Insert').length]).toEqual([1, 1])
  const uploads = sent('UpPhoto2')
  expect(uploads.map(({ FileName }) => FileName)).toEqual([
    ...['first.jpg', 'second.jpg', 'third.jpg'],
    ...['second.jpg', 'second.jpg'],
  ])
  // Names and ids are given when a photo is added, not when it is sent, so the last try repeats
  // the first one exactly.
  expect(uploads[1]).toEqual(uploads[4])
  expect(Object.keys(uploads[0]!)).toEqual(['FileData', 'FileCode', 'FileTypeCode', 'FileName'])
})

it('go with a bill that may have been saved, and with the next one once more', async () => {
  const cut = () => Promise.reject(new Error('cut'))
  const { server, enclose, save, sent } = await open(create, {
    '/X/Insert': cut,
    [ACTION + 'UpPhoto2']: cut,
  })
  await enclose('first.jpg')
  await save()
  // Without an answer the bill may exist on the server, so its photo is tried as well and a second
  // dialog tells of that failure.
  expect(await answerDialog(0)).toContain('没有收到答复')
  expect(await answerDialog(0), 'whoever finds the bill knows what it lacks').toContain('图片上传失败')
  server.handlers['/X/Insert'] = server.handlers[ACTION + 'UpPhoto2'] = { code: 200 }
  const again = save()
  await settle()
  await answerDialog(0)
  expect(await again).toEqual(['创建成功!'])
  const [first, second] = sent('UpPhoto2')
  expect(second).toEqual(first)
  expect(sent('UpPhoto2')).toHaveLength(2)
})

it('are waited for while the phone hands them over and makes them small, but not sent in the name of who logs in meanwhile', async () => {
  // One for each form below. shrink takes the first that is left when it is called, so shifting it
  // out before answering leaves the other to hold up the second form.
  const small = [later<void>(), later<void>()]
  phone.photos.shrink = async photo => {
    await small[0]!.promise
    return { photo, thumb: photo }
  }
  const { server, enclosed, save, sent } = await open(create, {})
  const chosen = later<File[]>()
  enclosed.add(chosen.promise)
  const saving = save()
  await settle()
  chosen.answer([new File([''], 'first.jpg')])
  await settle()
  expect(server.bodies('/X/Insert')).toEqual([])
  small.shift()!.answer()
  expect(await saving).toEqual(['创建成功!'])
  expect(sent('UpPhoto2')).toHaveLength(1)

  const next = await open(create, {})
  await next.enclose('second.jpg')
  void next.save()
  forgetLogin()
  // The save of the former user is still waiting for the photo here. When shrink ends, neither the
  // bill nor the photo may be sent under the new login.
  logIn({ UserName: 'U02' })
  small[0]!.answer()
  await settle()
  expect(next.server.calls).toEqual([])
})

it('are all stored with each correction, the new ones first, and deleted on the server where it has got them', async () => {
  const data = { MainTable: [{}], ImageNoMarkingTable: [{ AttachmentGuid: 'A1' }] }
  let refused = 'second'
  const { server, enclosed, window, type, enclose, save, sent } = await open(update, {
    '/X/getOne': { code: 200, data },
    [ACTION + 'Getphoto2']: { code: 200, data: { AttachmentReturnTable: [{ FileData: 'stored' }] } },
    [ACTION + 'UpPhoto2']: ({ datas }: Row) =>
      String(datas).includes(refused) ? { code: 500, message: '照片太大' } : { code: 200 },
  })
  const { photos, deleteimg } = enclosed
  // The form must not be left after a successful correction, because the same one is saved three
  // times and then loses photos.
  vi.spyOn(window, 'back').mockImplementation(() => {})
  /** How many uploads there were each time that the page below heard of something. */
  const told: number[] = []
  vi.spyOn(window, 'tell').mockImplementation(() => void told.push(sent('UpPhoto2').length))
  let seen = 0
  async function uploads() {
    const outcome = await save()
    const names = sent('UpPhoto2').map(({ FileName }) => FileName)
    // Arguments are evaluated from left to right: slice starts at the old value of seen and ends
    // at the new one, which gives just the names uploaded by this save.
    return [...outcome, ...names.slice(seen, (seen = names.length))]
  }

  await enclose('first.jpg', 'second.jpg')
  const failure = '单据保存成功！图片上传失败！\n照片太大'
  // A1 stands first among the photos but goes last, as the server has it already. It has no
  // FileName, so its name is made of its id and jpg.
  expect(await uploads()).toEqual([failure, 'first.jpg', 'second.jpg', 'A1jpg'])
  expect(photos.map(({ is }) => is)).toEqual(['stored', 'stored', 'refused'])
  refused = 'none'
  expect(await uploads(), 'of the same save only this one is left').toEqual(['修改成功!', 'second.jpg'])
  type('Remark', '急')
  expect(await uploads()).toEqual(['修改成功!', 'A1jpg', 'first.jpg', 'second.jpg'])
  // The first save tells before any upload and after three, the second only after its single
  // photo, the fourth. The third saves the bill again, so it tells at 4 and, after three more
  // uploads, at 7.
  expect(told).toEqual([0, 3, 4, 4, 7])

  const [, first] = photos
  void deleteimg(first!)
  expect([photos.length, sent('Deletephoto2')]).toEqual([3, []])
  expect(await answerDialog(1)).toContain('不保存修改也不能恢复')
  expect(sent('Deletephoto2')).toEqual([{ FileCode: first!.row.AttachmentGuid }])
  expect(photos).toHaveLength(2)

  // The lost answer marks the photo as missing but keeps it, so two are left. The refusal that
  // follows then counts as proof that it is gone, and one is left.
  const answers = [() => Promise.reject(new Error('cut')), { code: 500, message: '图片不存在' }]
  for (const [refusals, answer] of answers.entries()) {
    server.handlers[ACTION + 'Deletephoto2'] = answer
    void deleteimg(photos[0]!)
    await answerDialog(1)
    expect(photos, 'what has been deleted without an answer is refused').toHaveLength(2 - refusals)
  }
})

it('that are left are no reason to take back what others have changed since the bill was saved', async () => {
  const bill = { Remark: '' }
  const { type, enclose, save, server } = await open(update, {
    '/X/getOne': () => ({ code: 200, data: { MainTable: [{ ...bill }], ImageNoMarkingTable: [] } }),
    [ACTION + 'UpPhoto2']: { code: 500, message: '存储已满' },
  })
  await enclose('first.jpg')
  type('Remark', '急')
  await save()
  // The handler copies bill at each request, so from here on the server tells of somebody else's
  // change. Sending the photo alone must not stumble over it; the next change to the bill must ask
  // first.
  bill.Remark = '缓'
  expect(await save(), 'the photo alone').toEqual(['单据保存成功！图片上传失败！\n存储已满'])
  type('Remark', '特急')
  void save()
  await settle()
  expect(await answerDialog(-1)).toContain('→ 缓')
  expect(server.bodies('/X/Update')).toHaveLength(1)
})

it('that a bill has already keep no correction waiting', async () => {
  const ImageNoMarkingTable = [{ AttachmentGuid: 'A1' }, { AttachmentGuid: 'A2' }]
  const { enclosed, save, sent } = await open(update, {
    '/X/getOne': { code: 200, data: { MainTable: [{}], ImageNoMarkingTable } },
    // An answer that never comes would block the save if ready waited for stored photos. Both are
    // still named in the tables, but without an image there is nothing to upload.
    [ACTION + 'Getphoto2']: () => new Promise(() => {}),
  })
  expect(await save()).toEqual(['修改成功!'])
  expect([enclosed.tables().ImageDocumentTable.length, sent('UpPhoto2')]).toEqual([2, []])
})

it('are not tried one after another once a photo has got no answer', async () => {
  const lost = () => Promise.reject(new Error('HTTP 504'))
  const { server, enclosed, enclose, save, sent } = await open(create, { [ACTION + 'UpPhoto2']: lost })
  await enclose('first.jpg', 'second.jpg')
  await save()
  expect(await answerDialog(0)).toContain('图片上传失败')
  // The second photo is marked as refused without having been sent, so the next save sends both
  // and the count goes from 1 to 3.
  expect([sent('UpPhoto2').length, enclosed.photos.map(({ is }) => is)]).toEqual([1, ['refused', 'refused']])
  server.handlers[ACTION + 'UpPhoto2'] = { code: 200 }
  expect(await save()).toEqual(['创建成功!'])
  expect(sent('UpPhoto2')).toHaveLength(3)
})

it('have names of their own where the phone calls all of them image.jpg', async () => {
  const { enclose, save, sent } = await open(create, {})
  await enclose('image.jpg', 'image.jpg')
  await save()
  const names = sent('UpPhoto2').map(({ FileName }) => FileName)
  expect([names.length, new Set(names).size]).toEqual([2, 2])
})

it('have ids of their own at times that are written alike, and are named when they cannot be read', async () => {
  phone.photos.shrink = (photo, name) =>
    name.endsWith('.heic') ? Promise.reject(new Error()) : Promise.resolve({ photo, thumb: photo })
  // Only Date is faked, so real timers go on running for whatever waits on them.
  vi.useFakeTimers({ toFake: ['Date'] })
  const ids: unknown[] = []
  for (const time of ['09:01:23', '09:12:03']) {
    vi.setSystemTime(`2026-03-05T${time}`)
    const { enclose, enclosed } = await open(create, {})
    await enclose('receipt.jpg', 'IMG_7.heic')
    ids.push(...enclosed.photos.map(({ row }) => row.AttachmentGuid))
    expect(await answerDialog(0)).toMatch(/IMG_7\.heic.*拍照.*JPG/)
  }
  vi.useRealTimers()
  // Both times end in 9123, and the month counts from zero, so March is 2. Only the number after
  // U01 differs: it goes from 2 to 3 across two forms because it is kept in localFlags. The
  // unreadable photo takes no number, as shrink fails before nameOf is called.
  expect(ids).toEqual(['U0122026259123', 'U0132026259123'])
})
