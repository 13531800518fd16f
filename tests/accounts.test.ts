import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'

const ACCOUNT = '13800138000'

let application: Application
let control: Application['control']

beforeEach(async () => {
  application = await borrowApplication()
  control = application.control
  await (await history()).waitFor()
})
afterEach(() => application.close())

const desk = () => application.page(/#\/?desk/)
const history = async () => (await desk()).getByRole('region', { name: '任务历史' }).getByRole('button').first()
const openConversation = async () => (await history()).click()
const welcome = async () => (await desk()).getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()

test('a suspended user is led to the appeal and back to the desk, signed out', async () => {
  await control.setAccount({ account: ACCOUNT, state: 'suspended' })
  await openConversation()
  const page = await application.page('#/ban')
  await page.getByRole('button', { name: '申诉入口' }).click()
  await page.getByRole('textbox').fill('这是误会')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('将在2个工作日返回申诉结果').waitFor()
  await page.getByRole('button', { name: '确定' }).last().click() // the first dialog is still fading
  await page.getByText(/后台正在审核中/).waitFor()

  await page.getByRole('button', { name: '重新注册' }).click()
  await page.getByRole('link', { name: '返回桌面端' }).click()
  await welcome()
})

test('a deleted account does nothing until it is reopened', async () => {
  await control.setAccount({ account: ACCOUNT, state: 'deleted' })
  await openConversation()
  const page = await desk()
  await pressInDialog(page, '关闭')
  await page.evaluate(() => window.pageChannel!.send('session:reload-pages'))
  await pressInDialog(page, '立即开通')
  await (await history()).waitFor()
})

test('whoever deletes the account in the settings window is signed out everywhere, and what was typed is gone', async () => {
  await (await desk()).getByRole('textbox', { name: '任务要求' }).fill('还没交出去')
  const onDisk = () => readFileSync(join(application.dataFolder, 'typed-texts.json'), 'utf8')
  await expect.poll(onDisk).toContain('还没交出去')
  await (await desk()).evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings'))
  const settings = await application.page('#/settings')
  // the window closes with the question, so no answer comes
  await settings.evaluate(async () => {
    const account = await window.pageChannel!.invoke('store:get', 'account_id')
    void window.pageChannel!.invoke('session:account-deleted', account)
  })
  await welcome()
  const identity = await (
    await desk()
  ).evaluate(() =>
    Promise.all(['ssoSessionId', 'account_id'].map((key) => window.pageChannel!.invoke('store:get', key))),
  )
  expect(identity).toEqual(['', ''])
  expect(application.windows().filter((page) => page.url().includes('#/settings'))).toEqual([])
  expect(onDisk()).not.toContain('还没交出去')
})
