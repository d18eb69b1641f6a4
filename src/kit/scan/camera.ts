import { shallowReactive } from 'vue'
import { isTouched, touch } from '../../lib/busy'
import type { Page } from '../../lib/pages'
import { outcomeOf, textOf, type Answer } from '../../lib/server'
import { alert, refuse, toast } from '../../lib/tips'
import { inOwnTurn } from '../../lib/user'
import { windows } from '../../lib/windows'
import type { CameraDefinition } from '../definitions/camera'
import { codesLeft, goesOut, isDone, scannedCode, waitsAgain, type ScannedCode } from './codes'
import ScanPage from './ScanPage.vue'

export const cameraPage = <Definition extends CameraDefinition>(
  definition: Definition,
): Page<Definition> => ({
  component: ScanPage,
  definition,
})

/** Hands the first code that is read to the page below. */
export const oneCode = (title: string, leaves: string) =>
  cameraPage({
    title,
    leaves,
    cancels: true,
    reads: window => ({
      take(code) {
        window.answer = code
        window.back()
      },
    }),
  })

/** Says of which code it speaks: another may have been read meanwhile, or the page been left. */
export const alertOf = (code: string, text: string) => alert(text, text.includes(code) ? '' : code)

const tell = (text: string, codes: Iterable<string>) => alert([text, ...codes].join('\n'))

/** Names the codes that are left: whoever has read them must see to them. */
export const tellLeft = (codes: Iterable<string>) => tell('这些条码没有处理完成，请核对：', codes)

function tellKept(codes: string[]) {
  if (codes.length) void tell('这些条码还没有处理，有网络时再打开扫码页面，会自动继续：', codes)
}

async function giveUp(left: readonly ScannedCode[]) {
  if (left.length) await tellLeft(left.map(({ code }) => code))
  left.forEach(isDone)
}

export interface CodeRead {
  code: string
  answer: Answer
}

/** What a visit to a camera page has come to, once the last code has been answered. */
export interface CodesRead {
  accepted: CodeRead[]
  /** A call got no answer: the server may have taken its code all the same. */
  unsure: boolean
}

interface CodeAfterCode extends Omit<CameraDefinition, 'reads'> {
  /** Sends a code to the server. */
  posts(code: string): Promise<Answer>
  /** Stands before each accepted code where these are listed below the camera. */
  lists?: string
  /** No code is sent twice, nor any of the `codes` with which the page is opened. */
  once?: true
  /** Said of a code without an answer that may have done its work; one that was only asked about is sent again. */
  doubt?: string
  /** Who goes on with the codes that wait when the page is left, and where these are found. */
  leftTo?: {
    place: string
    /** Whether it also takes a code that the server has just refused. */
    takes(): Promise<boolean>
    goOn(): void
  }
}

/** So long a code waits that could not be sent, or asked about. */
const PAUSE = 3000

/** Where the codes of a camera page wait. */
const placeOf = (path: string) => 'code/' + path

/** Says which codes wait for a camera page since the app was closed. */
export async function tellWaiting(path: string) {
  const { waiting } = await inOwnTurn(codesLeft(placeOf(path)))
  tellKept(waiting.map(({ code }) => code))
}

/**
 * Sends code after code to the server, each when the one before has been answered. Whoever opens the page with `hears`
 * is handed each one as soon as it is accepted.
 */
export const codeAfterCode = ({ posts, lists, once, doubt, leftTo, ...page }: CodeAfterCode) =>
  cameraPage({
    ...page,
    reads(window) {
      const place = leftTo?.place ?? placeOf(window.path)
      const state = shallowReactive({
        last: '',
        texts: lists ? ([] as string[]) : undefined,
        waiting: [] as string[],
      })
      const visit: CodesRead = { accepted: [], unsure: false }
      const { codes, hears } = window.info
      const known = new Set(once && [codes ?? []].flat().map(textOf))
      let waiting: readonly ScannedCode[] = []
      let last: Promise<unknown> = Promise.resolve()
      let timer: ReturnType<typeof setTimeout> | undefined

      function wait(codes: readonly ScannedCode[]) {
        waiting = codes
        state.waiting = codes.map(({ code }) => code)
      }

      function accept(read: CodeRead) {
        visit.accepted.push(read)
        if (typeof hears === 'function') hears(read)
        known.add(read.code)
        state.last = read.code
        if (state.texts) state.texts = [...state.texts, lists + read.code]
        toast('扫码成功')
      }

      const drop = (scanned: ScannedCode) => wait(waiting.filter(other => other !== scanned))

      async function send(scanned: ScannedCode) {
        const { code } = scanned
        if (doubt && !(await inOwnTurn(goesOut(scanned)))) return drop(scanned)
        state.last = ''
        const { is, reason, answer } = await outcomeOf(posts(code))
        if (is === 'undone' || (is === 'unsure' && !doubt)) {
          if (!waiting.length) refuse(reason)
          if (!waiting.includes(scanned)) wait([...waiting, scanned])
          if (doubt) waitsAgain(scanned)
          timer ??= setTimeout(sendWaiting, PAUSE)
          return
        }
        drop(scanned)
        if (is === 'unsure') return inDoubt(scanned)
        if (is === 'done') accept({ code, answer: answer! })
        else {
          void alertOf(code, reason)
          if (await leftTo?.takes()) return waitsAgain(scanned)
        }
        isDone(scanned)
      }

      function inDoubt(scanned: ScannedCode) {
        visit.unsure = true
        void alertOf(scanned.code, doubt!).then(() => isDone(scanned))
      }

      function sendWaiting() {
        timer = undefined
        if (!windows.includes(window)) return
        for (const scanned of waiting)
          last = last.then(() => (waiting.includes(scanned) ? send(scanned) : undefined))
      }

      /** Goes on where the page was left, or the app closed, unless the bill for which it was has gone since. */
      async function takeUp() {
        const { waiting: left, unsure } = await inOwnTurn(codesLeft(place))
        const isOurs = ({ beside }: ScannedCode) => beside.every(code => known.has(code))
        giveUp(left.filter(scanned => !isOurs(scanned)))
        unsure.forEach(inDoubt)
        wait([...left.filter(isOurs), ...waiting])
        sendWaiting()
      }

      function end() {
        if (leftTo) leftTo.goOn()
        else if (doubt) tellKept(state.waiting)
        else giveUp(waiting)
        return visit
      }

      // What has been read before the page was left last time is still seen to.
      if (!leftTo && !isTouched(place)) takeUp().catch(() => {})
      window.beforeBack(() => {
        window.answer = touch(place, () => last).then(end)
      })
      return {
        state,
        take(code) {
          const scanned =
            waiting.find(other => other.code === code) ?? scannedCode(place, code, once && [...known])
          // Codes that are typed come while the one before is still on its way.
          return (last = last.then(() => {
            if (!once || !known.has(code)) return send(scanned)
            isDone(scanned)
            toast('此条码已在单据中')
          }))
        },
      }
    },
  })
