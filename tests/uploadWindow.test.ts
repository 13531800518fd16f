/*
 * Uploads two recordings in the space, watches them in the upload window, and goes from there back
 * to the desk while a web page is in front.
 */
import { afterAll, beforeAll, test } from 'vitest'
import { type Application, borrowApplication } from './application'

let application: Application
beforeAll(async () => {
  application = await borrowApplication()
})
afterAll(() => application.close())

test('the upload window follows a recording into the space, and brings it to the desk from any tab', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.getByRole('button', { name: 'Ondrel空间' }).click()
  // Listening starts before the click, or the chooser could open unnoticed.
  const chooser = desk.waitForEvent('filechooser')
  await desk.getByRole('button', { name: '上传文件' }).first().click()
  // Both files have the same content, so their names alone tell apart the one that is parsed and
  // the one that fails.
  const buffer = Buffer.alloc(1000)
  await (
    await chooser
  ).setFiles([
    { name: '会议录音.mp3', mimeType: 'audio/mpeg', buffer },
    { name: '失败.mp3', mimeType: 'audio/mpeg', buffer },
  ])
  const panel = await application.page('#/upload-panel')
  const row = (name: string) => panel.getByRole('listitem').filter({ hasText: name })
  await row('会议录音').getByText('解析中').waitFor()
  await row('失败').getByText('文件内容无法识别').waitFor()

  // `void` keeps `evaluate` from waiting for the tab's promise.
  await desk.evaluate((address) => void window.tabAPI!.createTab(address), `${application.service}/downloads/`)
  await application.page(/\/downloads\/$/)
  await row('会议录音').getByRole('button', { name: '问问Ondrel' }).click()
  await desk.getByRole('button', { name: '预览 会议录音.mp3' }).waitFor()
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.getByRole('button', { name: '返回网页' }).waitFor()
})
