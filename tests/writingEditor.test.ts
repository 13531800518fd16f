import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await launchApplication()
  desk = await signIn(application)
})
afterAll(() => application.close())

const editor = () => desk.getByRole('dialog', { name: '写作编辑器' })
const text = () => editor().getByRole('textbox', { name: '正文' })
const tool = (name: string) => editor().getByRole('button', { name, exact: true })

test('the document of an answer opens, is changed, closed, and there again', async () => {
  await desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name: '搬家清单' }).click()
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await sendQuestion(input, '写成文档')
  await desk.getByText('手册写好了').waitFor()
  await desk.getByRole('button', { name: '发送', exact: true }).waitFor()
  await desk.getByRole('button', { name: '编辑', exact: true }).last().click()
  await text().getByText('灯会').first().waitFor()
  await text().press('Control+Home')
  await text().pressSequentially('新写的开头。')
  await tool('关闭').click()
  await editor().waitFor({ state: 'detached' })
  await desk.getByRole('button', { name: /灯会志愿者手册.*Markdown/ }).click()
  await expect.poll(() => text().innerText()).toMatch(/^新写的开头。/)
  await tool('关闭').click()
})
