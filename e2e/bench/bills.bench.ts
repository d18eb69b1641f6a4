/*
 * Times how bills open, take a typed quantity and grow by a page, with the CPU slowed four times.
 * A figure opens its page, prepares its data at full speed, slows the CPU, then repeats one step
 * through often. The clocks run inside the page, so that round trips to the test stay out of the
 * times. A turn that opens a page goes back before it ends, so that the next one starts from the
 * same screen.
 */
import type { Page } from 'playwright-core'
import { phones } from '../phone.ts'
import { figure, fromTapTo, often, slowCpu } from './figure.ts'

const phone = phones()
const LIST = '#/Trustee/NKDelegateDeliver'
const CREATE = '新建委外收货'

async function settled(page: Page) {
  await page.waitForLoadState('networkidle')
  // A document that has once been idle passes the wait above at once, so these 150 ms keep
  // leftovers of the last step out of the next time.
  await page.waitForTimeout(150)
}

figure('from a tap on a bill to its page', 25, 'ms', async () => {
  const page = await phone.openAsKeeper(LIST)
  await page.locator('.row-card').first().waitFor()
  await slowCpu(page)
  return often(async () => {
    await settled(page)
    // While the list is on top nothing may match this selector, or the time would end at the first
    // frame.
    const time = await fromTapTo(page, '.row-card', '.window:nth-of-type(3) .page')
    await page.goBack()
    return time
  })
})

/** Opens the page on which a bill of 500 unsaved lines waits, by its entrance in the menu. */
async function openLongBill(page: Page) {
  await page.getByRole('button', { name: CREATE }).waitFor()
  await settled(page)
  return fromTapTo(page, 'button', '.form-line input', CREATE)
}

async function withLongBill() {
  const page = await phone.openAsKeeper(
    '#/index/OldtwoHome?info=' + encodeURIComponent('{"MenuModuleID":"0601"}'),
  )
  await page.evaluate(() => {
    // Rows run from InOutSubID 1 with M0 to 500 with M499. Their amounts agree: 1.5 at a rate of
    // 10 makes 0.15, and 1.5 times 2.5 makes 3.75.
    const rows = Array.from({ length: 500 }, (_, place) => ({
      InOutSubID: place + 1,
      MatInCode: `M${place}`,
      MaterialName: `深沟球轴承 ${place}`,
      SpeciModel: '6204-2RS',
      ...{
        UnitBaseRate: 10,
        IsExistVisualUnit: 1,
        IsBatchManage: 1,
        IsGuaranteePeriod: 1,
        IsExistLocation: 1,
      },
      ...{ InQuantity: '1.5', VisualUnitQuantity: '0.15', PurchasePrice: '2.5', PurchaseMoney: '3.75' },
    }))
    const user = `${location.origin}/erp HX_ERP U0012`
    // Has to match to the letter the key under which the app looks for an unsaved bill.
    const key = `disk/${user}/DelegateDeliverlsshuju/Trustee/NKDelegateDeliverCreate 1`
    localStorage.setItem(key, JSON.stringify({ says: '', page: '1', tab: '1', save: 'none', left: '', rows }))
  })
  await slowCpu(page)
  return page
}

figure('the first lines of a bill of 500 on screen', 50, 'ms', async () => {
  const page = await withLongBill()
  return often(async () => {
    const time = await openLongBill(page)
    await page.goBack()
    return time
  })
})

figure('a quantity typed in a bill of 500 lines until the totals show it', 6, 'ms', async () => {
  const page = await withLongBill()
  await openLongBill(page)
  // Grows with each turn, from 10 to 49 over 40 turns: the same number again could leave the total
  // as it is, and the observer below would wait forever.
  let quantity = 10
  return often(async () => {
    await settled(page)
    return page.evaluate(quantity => {
      const input = document.querySelector<HTMLInputElement>('.form-line input')!
      const total = document.querySelector('.page-bottom b')!
      return new Promise<number>(resolve => {
        let start = 0
        // Called right after the script that changed the total, so the time ends with the change
        // in the DOM and not with a drawn frame.
        const shown = new MutationObserver(() => {
          resolve(performance.now() - start)
          shown.disconnect()
        })
        shown.observe(total, { characterData: true, childList: true, subtree: true })
        input.value = String(quantity)
        // Setting the value fires no event; the app hears of it through the one dispatched below,
        // so the clock starts here.
        start = performance.now()
        input.dispatchEvent(new Event('input', { bubbles: true }))
      })
    }, quantity++)
  })
})

/** Milliseconds from a bill's answer to its first lines on screen. */
const firstLines = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>(resolve => {
        const read = Response.prototype.text
        Response.prototype.text = async function () {
          const answer = await read.call(this)
          const came = performance.now()
          const look = () => {
            if (document.querySelector('.bill-line')) setTimeout(() => resolve(performance.now() - came))
            else requestAnimationFrame(look)
          }
          requestAnimationFrame(look)
          // Put back at the first answer, whichever it is, so no other request may be under way at
          // the tap; hence the call of settled before each turn.
          Response.prototype.text = read
          return answer
        }
        document.querySelector<HTMLElement>('.row-card')!.click()
      }),
  )

/** Every bill from now on has the lines of the first one, over and over. */
async function withLines(page: Page, many: number) {
  const path = '/erp/NKDelegateDeliver/getOne'
  const answer = page.waitForResponse('**' + path)
  await page.locator('.row-card').first().click()
  const { data } = (await (await answer).json()) as { data: { SubTable: object[] } }
  // Goes round the lines: with 3 of them, place 4 takes the second, as 4 % 3 is 1. The first bill
  // needs at least one line, for place % 0 is NaN.
  const SubTable = Array.from({ length: many }, (_, place) => data.SubTable[place % data.SubTable.length])
  await phone.trouble(path, { answer: { code: 200, data: { ...data, SubTable } } })
  await page.goBack()
}

figure('the first lines on the details page of a bill of 500', 60, 'ms', async () => {
  const page = await phone.openAsKeeper(LIST)
  await withLines(page, 500)
  await slowCpu(page)
  return often(async () => {
    await settled(page)
    const time = await firstLines(page)
    await page.goBack()
    return time
  })
})

/** Milliseconds from a page's answer to its rows laid out below the others. */
const nextPage = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>(resolve => {
        let came = 0
        const read = Response.prototype.text
        Response.prototype.text = async function () {
          const answer = await read.call(this)
          came = performance.now()
          return answer
        }
        const rows = document.querySelector('.paged')!
        const appended = new MutationObserver(() => {
          if (!came) return
          appended.disconnect()
          Response.prototype.text = read
          // Asking for a rectangle makes the browser lay out the new rows now, so that this work
          // is in the time.
          rows.getBoundingClientRect()
          resolve(performance.now() - came)
        })
        appended.observe(rows, { childList: true })
        rows.closest('.scrolls')!.scrollTo(0, 1e7)
      }),
  )

/** Opens a long list anew, and reads so many pages of it. */
async function readPages(page: Page, many: number) {
  const rowsOn = (page: number) =>
    Array.from({ length: 20 }, (_, place) => ({
      InOutMainID: page * 20 + place,
      InOutCode: `WWR26${page * 20 + place}`,
      ...{ BillDate: '2026-01-01', WareHouseName: '原材料库', DeptName: '仓储部', PersonName: '王芳' },
      BaccName: '张家港保税区华东国际工业原料贸易物流集团有限公司第三分公司',
    }))
  await page.route('**/NKDelegateDeliver/getList', route => {
    const { page } = route.request().postDataJSON() as { page: number }
    // 120 pages of 20 rows make 2400, enough for 39 pages read beforehand and 40 turns more.
    return route.fulfill({ json: { code: 200, rows: rowsOn(page), total: 2400, pageCount: 120 } })
  })
  await page.reload()
  const pages = page.locator('.paged-rows')
  while ((await pages.count()) < many) {
    await page.evaluate(() => document.querySelector('.paged')?.closest('.scrolls')?.scrollTo(0, 1e7))
    await page.waitForTimeout(20)
  }
  await settled(page)
  await slowCpu(page)
}

figure('the 40th page of a list appended', 12, 'ms', async () => {
  const page = await phone.openAsKeeper(LIST)
  await readPages(page, 39)
  // Nothing goes back here: each turn leaves the list a page longer, up to about 79 pages.
  return often(() => nextPage(page))
})

/** Milliseconds from the next tap to the lines of the bill that it opens, without those of the server. */
const fromTapToLines = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>(resolve =>
        addEventListener(
          'click',
          ({ timeStamp }) => {
            // A capturing listener on the window runs before those of the elements below it, so
            // what is left to subtract are the requests that follow this tap.
            performance.clearResourceTimings()
            const look = () => {
              if (!document.querySelector('.bill-line')) return void requestAnimationFrame(look)
              setTimeout(() => {
                // The longest request stands for the server: 180 ms since the tap, with requests
                // of 20 and 30 ms, gives 150. With no request at all the maximum is -Infinity and
                // the time Infinity.
                const served = performance.getEntriesByType('resource').map(({ duration }) => duration)
                resolve(performance.now() - timeStamp - Math.max(...served))
              })
            }
            look()
          },
          { capture: true, once: true },
        ),
      ),
  )

figure('a bill opened from a list with 100 pages read', 200, 'ms', async () => {
  const page = await phone.openAsKeeper(LIST)
  // Comes first, as it copies a bill from the server's own list, which readPages replaces with
  // made-up rows.
  await withLines(page, 5)
  await readPages(page, 100)
  return often(async () => {
    await settled(page)
    // Not awaited yet: it settles only after the tap below, which its listener has to be there to
    // catch.
    const time = fromTapToLines(page)
    // Only a finger leaves the browser's cursor in the text.
    await page.locator('.row-card strong').last().tap()
    const measured = await time
    await page.goBack()
    return measured
  }, 10)
})
