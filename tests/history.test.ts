/*
 * Finds, renames, deletes and opens conversations through the history page. The desk is reloaded
 * before each test, but the conversations stay as the test before has left them, so the order
 * counts: the one renamed in the first test is deleted in the third. `entry` finds a row of the
 * history page, `recent` a button in the desk's own list, and `choose` works through a row's menu.
 * Planted faults show what happens when the service refuses.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
// without what the test before has left open
beforeEach(() => desk.reload())
afterAll(() => application.close())

const button = (name: string) => desk.getByRole('button', { name, exact: true })
async function openHistory(): Promise<void> {
  await desk.getByRole('button', { name: '全部历史' }).click()
  // Before the list is loaded, every row is missing, and a wait for `detached` would be met at
  // once.
  await page().getByRole('listitem').first().waitFor()
}
const page = () => desk.getByRole('region', { name: '历史对话' })
/**
 * `hasText` is content with a part of the text, so '黄山' still finds the conversation after it was
 * renamed to 黄山看日出.
 */
const entry = (name: string) => page().getByRole('listitem').filter({ hasText: name })
const recent = (name: string) =>
  desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name, exact: true })
const dialog = () => desk.getByRole('dialog')

async function choose(name: string, action: string): Promise<void> {
  await entry(name)
    .getByRole('button', { name: /更多操作$/ })
    .click()
  await desk.getByRole('menuitem', { name: action }).click()
}
const confirmDeletion = () => pressInDialog(desk, /删\s*除/)

test('a conversation is found by its name, renamed, and opens; a refused name is taken back', async () => {
  await openHistory()
  await desk.getByRole('searchbox', { name: '搜索对话' }).fill('黄山')
  // Shows that the search has taken effect before a row is chosen.
  await entry('用 Python 统计词频').waitFor({ state: 'detached' })
  await choose('黄山两日游', '重命名')
  await desk.getByRole('textbox', { name: '输入新名称' }).fill(' 黄山看日出 ')
  await desk.keyboard.press('Enter')
  await recent('黄山看日出').waitFor()

  await application.control.fail({ path: 'zidezeze-laptop/u/chat-list/v2/rename-chat-list', status: 500, times: 1 })
  await choose('黄山看日出', '重命名')
  await desk.getByRole('textbox', { name: '输入新名称' }).fill('黄山看云')
  await desk.keyboard.press('Enter')
  await desk.getByText('重命名失败').waitFor()
  // The search for the old name succeeds if the row has taken it back; 黄山看云 would not match.
  await entry('黄山看日出').getByRole('button').first().click()
  await desk.getByRole('group', { name: '回答' }).first().waitFor()
})

test('a dialog that a menu opened by keyboard stays, and the menu is gone', async () => {
  await openHistory()
  // Keys go to whatever has the focus, so each press has to wait until the right item has it.
  const hasFocus = (action: string) =>
    expect
      .poll(() => desk.getByRole('menuitem', { name: action }).evaluate((item) => item === document.activeElement))
      .toBe(true)
  for (const [action, question] of [
    ['重命名', '编辑对话名称'],
    ['删除', '确定删除当前对话窗口？'],
  ] as const) {
    await entry('用 Python 统计词频')
      .getByRole('button', { name: /更多操作$/ })
      .press('Enter')
    await hasFocus('重命名')
    // 重命名 has the focus when the menu opens, and 删除 is one step below it.
    if (action !== '重命名') await desk.keyboard.press('ArrowDown')
    // the menu moves the focus with the next frame
    await hasFocus(action)
    await desk.keyboard.press('Enter')
    await dialog().getByText(question).waitFor()
    await desk.getByRole('menuitem').first().waitFor({ state: 'hidden' })
    // The question was already seen before the menu left. Asked again afterwards, it tells whether
    // the dialog has outlived the menu.
    expect(await dialog().getByText(question).isVisible()).toBe(true)
    await desk.keyboard.press('Escape')
    await dialog().waitFor({ state: 'hidden' })
  }
})

test('a menu deletes its own conversation, the bin the ticked ones; what fails stays ticked', async () => {
  await openHistory()
  await entry('黄山').getByRole('button').first().click()
  await desk.getByRole('group', { name: '回答' }).first().waitFor()
  await openHistory()
  await button('多选').click()
  const tick = (name: string) => desk.getByRole('checkbox', { name: `选择${name}` })
  await tick('整理本周科技新闻').press('Escape')
  // Matches 多选 while it has the focus, so this press also shows that Escape has given the focus
  // back to it.
  await button('多选').and(desk.locator(':focus')).press('Enter')
  await tick('整理本周科技新闻').check()
  // it is open on the desk, which begins a new one behind the history
  await choose('黄山', '删除')
  await confirmDeletion()
  await entry('黄山').waitFor({ state: 'detached' })
  // The menu's deletion concerns its own row, so the tick set before it has to be there still.
  await expect.poll(() => tick('整理本周科技新闻').isChecked()).toBe(true)

  await tick('菜谱顾问').check()
  // Meant for 菜谱顾问: of the two ticked conversations the other one goes, while this one stays
  // ticked in a dialog that is still open. The second confirmation no longer meets the fault.
  await application.control.fail({ path: 'zidezeze/u/chat-list/v1/del-chat-list', status: 500, times: 1 })
  // what a search hides is named
  await desk.getByRole('searchbox', { name: '搜索对话' }).fill('菜谱')
  await entry('整理本周科技新闻').waitFor({ state: 'detached' })
  await button('删除所选对话').click()
  // 2 counts all ticks, 1 those out of sight: the search for 菜谱 leaves 菜谱顾问 in the list and hides
  // 整理本周科技新闻.
  await dialog().getByText('确定删除所选的 2 个对话？').waitFor()
  await dialog().getByText('其中 1 个不在当前列表里：“整理本周科技新闻”。').waitFor()
  await confirmDeletion()
  // With the search emptied, a missing row has been deleted and is not just hidden.
  await desk.getByRole('searchbox', { name: '搜索对话' }).fill('')
  await entry('整理本周科技新闻').waitFor({ state: 'detached' })
  await expect.poll(() => tick('菜谱顾问').isChecked()).toBe(true)
  await confirmDeletion()
  await entry('菜谱顾问').waitFor({ state: 'detached' })
  await dialog().waitFor({ state: 'hidden' })

  // The conversation that was open on the desk is among the deleted ones, and a new question must
  // still get its answer.
  await desk.getByRole('radio', { name: '对话' }).first().click()
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await input.fill('讲一个冷知识')
  await input.press('Enter')
  await desk.getByRole('group', { name: '回答' }).first().waitFor()
})

test('a history that could not be loaded says so; a tab of its own opens conversations, too', async () => {
  await desk.evaluate(() => window.tabAPI!.createTabHash('history'))
  const tab = await application.page(/#\/?history/)
  await tab.getByRole('listitem').first().waitFor()
  // Without `times` this fails each request until the faults are cleared, which has to happen
  // before 重试 is pressed.
  await application.control.fail({ path: '*', status: 500 })
  await tab.reload()
  await tab.getByText('没能加载对话历史').waitFor()
  await application.control.clearFaults()
  await tab.getByRole('button', { name: '重试' }).click()
  await tab.getByRole('listitem').filter({ hasText: '给奶奶的生日信' }).getByRole('button').first().click()
  // The row was clicked in the tab, but the conversation opens on the desk.
  await desk.getByRole('group', { name: '回答' }).first().waitFor()
})
