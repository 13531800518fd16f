import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApplication, type Application } from './application'
import { startLocalService, type LocalService } from './localService'
import { signIn } from './signIn'

let service: LocalService
let application: Application
let desk: Page

beforeAll(async () => {
  service = await startLocalService()
  application = await launchApplication({ service: service.origin })
  await service.control.setAccount({ account: '13800138000', agreed: true })
  await signIn(application)
  desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话' }).click()
})
afterAll(async () => {
  await application.close()
  service.stop()
})

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const sample = async (name: string) => {
  const response = await fetch(`${service.origin}/files/${encodeURIComponent(name)}`)
  return {
    name,
    mimeType: response.headers.get('content-type') ?? '',
    buffer: Buffer.from(await response.arrayBuffer()),
  }
}
const lastAnswer = () => desk.getByRole('group', { name: '回答' }).last()

async function add(entry: string, ...names: string[]): Promise<void> {
  await button('更多操作').click()
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button(entry).click()])
  await chooser.setFiles(await Promise.all(names.map(sample)))
}

test('a question takes its file along', async () => {
  await input().fill('有什么要注意的？')
  await add('添加文件', '租房合同.pdf')
  await button('预览 租房合同.pdf').waitFor()
  // the file has created the conversation
  expect(await input().inputValue()).toBe('有什么要注意的？')
  await button('发送').click()
  await lastAnswer().getByText('租房合同.pdf').waitFor()
  await button('发送').waitFor()
  expect(await button(/^移除/).count()).toBe(0)
})
