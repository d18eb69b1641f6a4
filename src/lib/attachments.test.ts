/*
 * Runs openAttachment against served answers and two mocks that stand in for the phone's download
 * and its viewer. The cases look at what the viewer was handed, what the user was told and whether
 * the server was asked to drop its copy. Both mocks are shared and set anew before each test,
 * since many cases make one of them fail. Where timing matters, the download is held back by hand
 * until the page or the login has changed.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import {
  comeBack,
  ERP,
  later,
  loggedInPhone,
  logIn,
  openPage,
  phoneInMemory,
  serve,
  settle,
  told,
} from '../testing'
import { openAttachment } from './attachments'
import { tips } from './tips'
import { forgetLogin } from './user'

const GET = '/admin/BX_ReimburseApply_Getfile2'
const DROP = '/admin/BX_ReimburseApply_Deletefile2'
const prepared = (FileFullPath: string) => ({
  [GET]: { code: '200', data: { AttachmentReturnTable: [{ FileFullPath }] } },
})

const download = vi.fn()
const open = vi.fn()
beforeEach(() => {
  const { files } = phoneInMemory()
  loggedInPhone({ files: { ...files, download, open } })
  download.mockReset().mockResolvedValue({ status: 200, file: new Blob(['x']) })
  // Handing the promise back makes openAttachment wait until the file has come or failed.
  open.mockReset().mockImplementation((file: Promise<Blob>) => file)
})

it('shows a file under its own name, and has the server drop its copy, which is no matter of its user', async () => {
  const cut = () => Promise.reject(new Error('cut'))
  const { bodies } = serve({ ...prepared('\\temp\\45#圆钢 100%.pdf'), [DROP]: cut })
  await openAttachment(openPage('a/X'), 'F7', '图纸.pdf')
  expect(bodies(GET)[0]).toMatchObject({ datas: '{"FileCode":"F7","FileName":"图纸.pdf"}' })
  // In the address # becomes %23 and % becomes %25, so neither is read as a fragment or an escape;
  // the drop names the path unescaped.
  expect(download).toHaveBeenCalledWith(ERP + '/public/upload/temp/45%23圆钢 100%25.pdf', {
    timeout: 30_000,
    retries: 2,
  })
  const [[file, name]] = open.mock.calls as [[Promise<Blob>, string]]
  expect([(await file).size, name]).toEqual([1, '图纸.pdf'])
  expect(bodies(DROP)[0]).toMatchObject({ datas: '{"FileFullPath":"/temp/45#圆钢 100%.pdf"}' })
  // Nobody awaits the drop, so its failure needs time to surface before silence proves anything.
  await settle()
  expect(told()).toEqual([])
})

it.each([
  ['the server has no such file', { [GET]: { code: 500, message: '附件不存在' } }, () => {}, '附件不存在'],
  ['nothing was prepared', prepared(''), () => {}, '服务器没有给出这个附件'],
  [
    'the copy is gone',
    prepared('/a.pdf'),
    () => download.mockResolvedValue({ status: 404 }),
    '打开失败,文件已被损坏',
  ],
  [
    'a page comes in its place',
    prepared('/a.pdf'),
    () => download.mockResolvedValue({ status: 200, file: new Blob(['系统维护中'], { type: 'text/html' }) }),
    '打开失败,文件已被损坏',
  ],
  [
    'the download breaks off',
    prepared('/a.pdf'),
    () => download.mockRejectedValue(new Error('offline')),
    '打开失败,文件已被损坏',
  ],
  [
    'no viewer knows the file',
    prepared('/a.dwg'),
    () =>
      open.mockImplementation(async file => {
        // Waiting for the file first puts the failure after a good download, so the viewer's
        // message is the one told.
        await file
        throw new Error('没有可用的应用')
      }),
    '我的软件 无法打开此文件：没有可用的应用',
  ],
])('says so when %s, and leaves nothing waiting', async (_, handlers, fail, expected) => {
  serve(handlers)
  fail()
  await openAttachment(openPage('a/X'), 'F7', '图纸.pdf')
  // Taking the messages out empties the lists for the next case; trim removes the space that an
  // empty title leaves.
  const said = [
    ...tips.toasts.splice(0).map(({ text }) => text),
    ...tips.dialogs.splice(0).map(({ title, text }) => `${title} ${text}`.trim()),
  ]
  expect([said[0], tips.waiting]).toEqual([expected, []])
})

it('shows a page that somebody has attached', async () => {
  // The path ends in .html, so a text/html answer is accepted here, while for /a.pdf it counted as
  // damaged.
  serve(prepared('/a.html'))
  const file = new Blob(['说明'], { type: 'text/html' })
  download.mockResolvedValue({ status: 200, file })
  await openAttachment(openPage('a/X'), 'F7', '说明.html')
  expect(await open.mock.calls[0]![0]).toBe(file)
})

it('neither shows a file that comes late to whoever has logged in since, nor drops it in their name', async () => {
  const coming = later()
  download.mockReturnValue(coming.promise)
  // It would run even for an undefined file, so no call means the promise was not fulfilled.
  const shown = vi.fn()
  open.mockImplementation((file: Promise<Blob>) => file.then(shown))
  const { bodies } = serve(prepared('/a.pdf'))
  void openAttachment(openPage('a/X'), 'F7', '图纸.pdf')
  await settle()
  forgetLogin()
  logIn({ UserName: 'U02' })
  coming.answer({ status: 200, file: new Blob(['x']) })
  await settle()
  expect([shown.mock.calls, bodies(DROP)]).toEqual([[], []])
})

it('shows no file above another page, and has its copy dropped all the same', async () => {
  const coming = later()
  download.mockReturnValue(coming.promise)
  const { bodies } = serve(prepared('/a.pdf'))
  const opening = openAttachment(openPage('a/X'), 'F7', '图纸.pdf')
  await comeBack()
  coming.answer({ status: 200, file: new Blob(['x']) })
  await opening
  // The drop is sent before openAttachment checks the page, hence one drop though the viewer gets
  // undefined.
  expect([await open.mock.calls[0]![0], bodies(DROP).length]).toEqual([undefined, 1])
})
