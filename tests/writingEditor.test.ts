import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import JSZip from 'jszip'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

const folder = mkdtempSync(join(tmpdir(), 'journey-documents-'))
let application: Application
let desk: Page

beforeAll(async () => {
  application = await launchApplication()
  await application.evaluate(({ app }, path) => app.setPath('downloads', path), folder)
  desk = await signIn(application)
})
afterAll(async () => {
  await application.close()
  rmSync(folder, { recursive: true })
})

const editor = () => desk.getByRole('dialog', { name: '写作编辑器' })
const text = () => editor().getByRole('textbox', { name: '正文' })
const tool = (name: string) => editor().getByRole('button', { name, exact: true })

async function exportAs(format: string, success: string): Promise<void> {
  await tool('导出文档').click()
  await editor().getByRole('menuitemcheckbox', { name: format }).click()
  await desk.getByText(success).waitFor()
}

test('the document of an answer opens, is changed, closed, there again, and exported', async () => {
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

  await exportAs('Word (.docx)', 'Word文档已下载到本地')
  await exportAs('Markdown', 'Markdown已下载到本地')
  await exportAs('个人空间', '文档已上传到个人空间')
  const saved = (name: string) => readFileSync(join(folder, name))
  await expect
    .poll(() => String(saved('灯会志愿者手册.md')))
    .toMatch(/ProduceID: "[\w-]{36}"[^]*# 灯会志愿者手册\s+新写的开头。/)
  const word = await JSZip.loadAsync(saved('灯会志愿者手册.docx'))
  expect(word.file(/media\/.+\.png$/)).toHaveLength(2)
  await tool('关闭').click()
})

test('an older version shows what it changed, and is restored without losing what was written since', async () => {
  await desk.getByRole('button', { name: '编辑', exact: true }).last().click()
  await text().getByText('灯会').first().waitFor()
  await text().press('Control+Home')
  await text().pressSequentially('还没有保存。')
  await tool('版本历史').click()
  const history = desk.getByRole('dialog', { name: '历史记录' })
  // a struck text is a deletion for roles, too
  const marked = (kind: 'insert' | 'delete') => history.locator(`[data-diff-type=${kind}]`).allInnerTexts()
  await expect.poll(() => marked('insert')).toEqual(['还没有保存。'])
  const restore = history.getByRole('button', { name: '还原此版本' })
  expect(await restore.isDisabled()).toBe(true)

  await history.getByRole('button', { name: /^昨天/ }).click()
  await history.getByRole('listitem').filter({ hasNotText: '创建文档' }).nth(-2).click()
  await expect.poll(() => marked('delete')).toEqual(['先放在茶亭'])
  await restore.click()
  await history.waitFor({ state: 'detached' })
  await expect.poll(() => text().innerText()).toContain('带孩子离开灯笼时告诉组长。')
  expect(await text().innerText()).not.toContain('还没有保存。')

  // the restored text is the newest version, the one before it holds what was written
  await tool('版本历史').click()
  await history.getByRole('listitem').nth(1).click()
  await expect.poll(() => marked('insert')).toEqual(['还没有保存。'])
  await desk.keyboard.press('Escape')
  await history.waitFor({ state: 'detached' })
  await text().waitFor()
  await tool('关闭').click()
})
