/*
 * Mounts the whole title bar in a browser page and drives it from both sides: with clicks and keys
 * as the user, with pushes as the host. `open` takes the host's answers for a test and returns the
 * fake host, whose `heard` tells what the bar sent. Sidebar, layout and preview change by pushes,
 * so a test sends the host's reply itself before it expects a new look.
 */
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import '../../shell/theme/tokens.css'
import { TitleBarPage } from './TitleBarPage'

/**
 * Not closable, so no page controls stand above it.
 */
const desk = {
  id: 1,
  url: 'file:///app/index.html#/desk',
  title: 'Ondrel',
  active: true,
  favicon: '',
  closable: false,
  waiting: false,
}
/**
 * Its address ends in `#/desk` like the desk's own, yet it is a web page and must not get the
 * desk's tools.
 */
const site = { ...desk, id: 2, url: 'https://site.test/#/desk', active: false, closable: true }
const layout = { canvasWidth: 240, sidebarWidth: 240, contentSurface: 'background', title: '黄山两日游' } as const

let root: Root
function open(answers: Parameters<typeof fakeHost>[0]) {
  const host = fakeHost(answers)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<TitleBarPage />)
  return host
}
// Unmounting ends the bar's subscriptions and key listeners, which would otherwise reach into the
// next test.
afterEach(() => {
  root.unmount()
  document.body.replaceChildren()
})
/**
 * Fits both labels, the one for folding in and the one for folding out, so it finds the button in
 * either state.
 */
const toggle = page.getByRole('button', { name: /侧栏/ })

test('goes on above the desk, and only above it', async () => {
  // The answers below read this when they are asked. It is changed before a new tab list is
  // pushed, so that a question caused by the push meets the new state.
  let active = desk.id
  const host = open({
    'tab:list': () => [desk, site],
    'workbench:get-controls': () => active === desk.id,
    'workbench:get-layout': () => (active === desk.id ? layout : null),
    'tab:navigation-state': () => ({ canGoBack: false, canGoForward: false }),
  })
  await expect.element(page.getByText('黄山两日游')).toBeVisible()
  await toggle.click()
  // The message carries no arguments, hence the empty list. The click alone folds nothing; the
  // push after it does.
  expect(host.heard('workbench:toggle-sidebar')).toEqual([])
  host.push('workbench:sidebar-changed', true)
  await expect.element(toggle).toHaveAttribute('aria-expanded', 'false')
  // a second press in the same place folds the sidebar out again
  const { left } = toggle.element().getBoundingClientRect()
  await toggle.click()
  host.push('workbench:sidebar-changed', false)
  await expect.element(toggle).toHaveAttribute('aria-expanded', 'true')
  // The first click sets `held` to false and the second keeps it, so the buttons don't move while
  // the pointer stays on them.
  expect(toggle.element().getBoundingClientRect().left).toBe(left)
  // The shortcut sends the same message as the search button.
  await userEvent.keyboard('{Control>}k{/Control}')
  expect(host.heard('workbench:search-history')).toEqual([])

  // A covered desk is still the active tab: its title stays, but its tools go.
  host.push('workbench:layout-changed', { ...layout, title: '写作编辑器', covered: true })
  await expect.element(page.getByText('写作编辑器')).toBeVisible()
  await expect.element(toggle).not.toBeInTheDocument()
  // the desk is zoomed
  host.push('workbench:layout-changed', { ...layout, canvasWidth: 312, sidebarWidth: 312 })
  await expect.element(toggle).toBeVisible()
  // The buttons follow the end of the sidebar: 312 - 240 = 72 further right.
  await expect.poll(() => toggle.element().getBoundingClientRect().left).toBeCloseTo(left + 72)

  active = site.id
  host.push('tab:list-changed', [
    { ...desk, active: false },
    { ...site, active: true },
  ])
  await expect.element(toggle).not.toBeInTheDocument()
  await page.getByRole('button', { name: '关闭页面' }).click()
  expect(host.heard('tab:close-page')).toEqual([])
  active = desk.id
  // A waiting page brings up the way back to it, beside the desk's title.
  host.push('tab:list-changed', [desk, { ...site, waiting: true }])
  await expect.element(toggle).toBeVisible()
  await page.getByRole('button', { name: '返回网页' }).click()
  expect(host.heard('tab:activate')).toEqual([site.id])
})

test('names the site of a page that the site has made up', async () => {
  // `blob:` is taken off before the address is read, which leaves site.test as the host. The title
  // differs from it, so both are shown.
  const madeUp = { ...site, url: 'blob:https://site.test/1-2', title: '新对话' }
  open({
    'tab:list': () => [
      { ...desk, active: false },
      { ...madeUp, active: true },
    ],
    'tab:navigation-state': () => ({ canGoBack: false, canGoForward: false }),
  })
  await expect.element(page.getByText('site.test')).toBeVisible()
})

// The number is how many assistant buttons there should be. Both addresses are http or https, so
// it is `isInternalPage` that rules the second one out.
test.each([
  ['https://site.test/', 1],
  ['http://localhost:5173/', 0],
])('offers the assistant where it can open: %s', async (url, count) => {
  open({
    'tab:list': () => [{ ...site, url, active: true }],
    'tab:navigation-state': () => ({ canGoBack: false, canGoForward: false }),
  })
  // Waits until the page controls are drawn; before that, a count of 0 would prove nothing.
  await expect.element(page.getByRole('button', { name: '刷新' })).toBeVisible()
  expect(page.getByRole('button', { name: 'AI助手' }).elements()).toHaveLength(count)
})

test('a double click closes one page, and not the next one that comes up below it', async () => {
  let closed = 0
  open({
    'tab:list': () => [
      { ...desk, active: false },
      { ...site, active: true },
    ],
    'tab:navigation-state': () => ({ canGoBack: false, canGoForward: false }),
    'tab:close-page': () => ({ success: ++closed > 0 }),
  })
  // The second click has a `detail` of 2, which the button's handler ignores.
  await page.getByRole('button', { name: '关闭页面' }).dblClick()
  // A later click that has gone through shows that the double click before it was dealt with, so
  // the count is final.
  await page.getByRole('button', { name: '刷新' }).click()
  expect(closed).toBe(1)
})

test('offers an update once its package lies ready, and says where its button is', async () => {
  fakeService({ '/versionNotice': () => ({ upgradeRequired: true, latestVersion: '2.0' }) })
  // There is no tab at all: the update button doesn't depend on one.
  const host = open({ 'tab:list': () => [], 'store:get': () => 'session' })
  const update = page.getByRole('button', { name: '更新Ondrel' })
  // The notice alone starts the download, and the button is still absent; the push below brings
  // it.
  await expect.poll(() => host.heard('update:download')).toMatchObject([{ latestVersion: '2.0' }])
  await expect.element(update).not.toBeInTheDocument()

  host.push('update:package-ready', { updateInfo: { upgradeRequired: true }, downloadedPath: '/tmp/setup' })
  await update.click()
  const [{ downloadedPath, buttonPosition }] = host.heard('update:show')
  expect(downloadedPath).toBe('/tmp/setup')
  // A button that isn't laid out would measure 0.
  expect(buttonPosition?.width).toBeGreaterThan(50)
})

test('files are chosen in the title bar, and the desk decides what then shows', async () => {
  await page.viewport(1280, 800)
  // The last four characters, less a dot, give the type: "docx" stays and ".pdf" becomes "pdf".
  // The ids run from 1 to 3.
  const tabs = ['周报.docx', '预算.xlsx', '会议.pdf'].map((fileName, index) => ({
    id: index + 1,
    fileName,
    fileType: fileName.slice(-4).replace('.', ''),
  }))
  const preview = { fileId: 1, tabs, fileName: '周报.docx', fileType: 'docx', collapsed: false, expanded: false }
  const host = open({
    'tab:list': () => [desk],
    'workbench:get-controls': () => true,
    'workbench:get-preview': () => ({ ...preview, width: 600 }),
  })
  // The command is the message's first argument; before one is sent there is nothing to read.
  const sent = () => host.heard('workbench:preview-command')?.[0]
  const tab = (name: string) => page.getByRole('tab', { name })

  await tab('周报.docx').click()
  // Left from the first tab wraps round to the third.
  await userEvent.keyboard('{ArrowLeft}')
  expect(sent()).toMatchObject({ fileId: 1, action: 'activate-tab', tabId: 3 })
  await expect.element(tab('会议.pdf')).toHaveFocus()
  // No new preview was pushed, so the focus is on the third tab while the first is still the
  // selected one.
  await expect.element(tab('周报.docx')).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('button', { name: '关闭 周报.docx' }).click()
  expect(sent()).toMatchObject({ action: 'close-tab', tabId: 1 })

  // An expanded preview takes the sidebar button off the bar, and Escape asks the host to leave
  // that state.
  host.push('workbench:preview-changed', { ...preview, width: 600, expanded: true })
  await expect.element(toggle).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  expect(sent()).toMatchObject({ action: 'toggle-fullscreen' })

  // With the preview folded, a button to unfold it remains.
  host.push('workbench:preview-changed', { ...preview, width: 600, collapsed: true })
  await page.getByRole('button', { name: '展开文件预览' }).click()
  expect(sent()).toMatchObject({ action: 'expand' })
})
