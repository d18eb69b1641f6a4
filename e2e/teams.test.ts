/*
 * Takes work from a team's task to the workers' report. Two processes are assigned and submitted,
 * then cited by a report, which is saved, corrected and submitted in turn. The name of the chosen
 * worker is carried along to find the assignment again and to check the corrected report.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { listed } from './documents.ts'
import { button, cards, decide, goTo, lines, openNewest, refused, save, tab } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/** Makes a bill of the first two processes of a task. */
async function citeTwo(page: Page, task: unknown) {
  // Expects at least two cards for the task, and returns once the second line of the new bill is
  // in sight.
  const waiting = cards(page, String(task))
  for (const row of [0, 1]) await waiting.nth(row).getByRole('checkbox').check()
  await button(page, '创建').click()
  await lines(page).nth(1).waitFor()
}

/** Gives a process to the last worker of the team, and tells who that is. */
async function giveToLast(line: Locator) {
  await line.getByRole('button', { name: '生产工' }).click()
  const worker = line.page().getByRole('dialog').getByRole('listitem').last()
  // The name is read before the click, since choosing may close the dialog it stands in.
  const name = await worker.innerText()
  await worker.click()
  return name
}

it('gives two processes to workers, who report them and then find a piece to be scrap', async () => {
  const [ofTeam] = listed('/SCTaskIndivid/ReferAssign')
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('生产报工').click()
  await button(page, '选择班组任务派工').click()
  await citeTwo(page, ofTeam!.TaskTeamCode)
  const worker = await giveToLast(lines(page).nth(1))
  await save(page)
  await goTo(page, 'Production/SCTaskIndivid')
  await decide(page, '提交', await openNewest(page), '任务')

  await goTo(page, 'Production/SCIndividYieldingReferTaskIndivid')
  await page
    .getByText('生产工:' + worker)
    .first()
    .waitFor()
  await citeTwo(page, ofTeam!.PRCTaskCode)
  const made = lines(page).nth(0).getByLabel('完工数量')
  const wanted = await made.inputValue()
  // A quantity of 0 must be refused as not filled in. The proposed value is kept beforehand and
  // put back, so that the save can succeed.
  await made.fill('0')
  await refused(page, `生产任务${String(ofTeam!.PRCTaskCode)}的任务量未填写`, '完工数量')
  await made.fill(wanted)
  await save(page)

  await goTo(page, 'Production/SCIndividYielding')
  await button(page, '加工信息').first().click()
  await page.locator('.sub-lines li').nth(1).waitFor()
  const report = await openNewest(page)
  const inLines = (label: string) => page.locator('.bill-line dl div', { hasText: label }).locator('dd')
  await expect.poll(() => inLines('产出废品').allInnerTexts()).toEqual(['0', '0'])
  await button(page, '修改').click()
  const good = lines(page).nth(0).getByLabel('产出正品')
  // Scrap is what was made less what is good: with 10 made and 9 good, 1 is scrap. The second line
  // stays at 0.
  await good.fill(String(Number(wanted) - 1))
  await giveToLast(lines(page).nth(0))
  await save(page, '修改成功!')
  await expect.poll(() => inLines('产出废品').allInnerTexts()).toEqual(['1', '0'])
  // The second process already had this worker; the correction has given the first one to the same
  // person.
  expect(await inLines('生产工').allInnerTexts()).toEqual([worker, worker])

  await decide(page, '提交', report, '任务')
  await tab(page, '已审核').click()
  await page.getByText(report).click()
  // Waiting for this button shows that the bill's actions are drawn, so the count of 0 below means
  // something.
  await button(page, '撤回').waitFor()
  expect(await button(page, '修改').count()).toBe(0)
})
