/*
 * Has tasks make files and checks how they open in the preview, how one is saved, and what a
 * generated web page can send. Both tests share one application and its desk, where finished tasks
 * pile up. `handOver` submits a task and waits for its end, and `preview` finds the file that is
 * shown.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  await application.control.setSpeed(50)
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name })

async function handOver(task: string): Promise<void> {
  // Counted before the task is sent. `nth` begins at 0, so after two finished tasks `nth(2)` is
  // the third message, the one of this task.
  const answered = await desk.getByText('任务已完成').count()
  await desk.getByRole('textbox', { name: '任务要求' }).fill(task)
  await desk.getByRole('textbox', { name: '任务要求' }).press('Enter')
  await desk.getByText('任务已完成').nth(answered).waitFor()
}

/** The shown file; the others wait behind it. */
const preview = () => desk.getByRole('region', { name: /^文件预览/ })

test('what tasks make opens in its own look, and can be saved', async () => {
  await handOver('分析半年收支表格')
  await button('预览 支出分析.xlsx').click()
  await preview().getByRole('cell', { name: '半年支出分析' }).waitFor()
  await preview().getByRole('radio', { name: '项目明细' }).click()
  await preview().getByRole('cell', { name: '房租' }).waitFor()

  await handOver('做一份把会议开短的幻灯片')
  await button('把会议开短.pptx').first().click()
  await preview().getByText('从一小时到二十分钟').waitFor()
  await button('把会议开短.pdf').first().click()
  await preview().getByRole('article', { name: '第 1 页' }).getByText('把会议开短').waitFor()
  await preview().getByText('第 1 页，共 5 页').last().waitFor()

  const path = join(application.dataFolder, '会议.pdf')
  await application.evaluate(({ dialog }, filePath) => {
    // Set before the button is pressed, so that no real dialog opens and the file lands in the
    // data folder.
    dialog.showSaveDialog = async () => ({ canceled: false, filePath })
  }, path)
  // pressed twice, it is saved once, and nothing seems to have failed
  await preview().getByRole('button', { name: '保存文件' }).last().dblclick()
  await desk.getByText('文件已保存，可在下载记录中打开或定位').waitFor()
  // Checked after the message of success, when the first press has run its course.
  expect(await desk.getByText('文件保存失败').count()).toBe(0)
  expect(readFileSync(path)).toEqual(readFileSync(join(import.meta.dirname, '../service/files/samples/slides.pdf')))
})

test('a web page works, and asks the service without the identity of the user', async () => {
  await handOver('做一个计时器网页')
  await button(/^打开网页/)
    .last()
    .click()
  const page = preview().frameLocator('iframe[sandbox]')
  await page.getByRole('button', { name: '开始' }).click()
  await page.getByRole('button', { name: '暂停' }).waitFor()
  // Asks from within the frame, expressly with credentials. The page may be refused the answer,
  // hence the `catch`, but the service records the request all the same.
  await page
    .locator('body')
    .evaluate(
      (_body, address) => fetch(address, { credentials: 'include' }).catch(() => {}),
      `${application.service}/sso/probe`,
    )
  const requests = await application.control.requests('sso/probe')
  // Without this count, a request that didn't arrive would also pass for one without a cookie.
  expect(requests).toHaveLength(1)
  expect(requests[0]?.headers).not.toHaveProperty('cookie')
})
