/*
 * Renders settings screens in a browser page and works them as a user would, with the host and,
 * where needed, the service replaced by fakes. A test sets up its fakes first, then shows the
 * component and keeps the returned cleanup in `leave`, which runs after the test. The memory tests
 * share a small stateful service, so they can compare what is on the screen with what was really
 * stored. Several tests hold an answer back or let a call fail, to look at the state in between.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { DEFAULT_DESKTOP_PREFERENCES } from '../../shared/channels/preferences'
import type { SceneMemoryEntry } from '../../shared/service/memories'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { showForTest } from '../shell/showForTest'
import { About } from './about/About'
import { General } from './general/General'
import { Individuation } from './memories/Individuation'
import { SourceButton } from './memories/SourceButton'
import { TaskMemory } from './memories/TaskMemory'
import { Profile } from './profile/Profile'
import { CustomSkills } from './selection/CustomSkills'
import { SelectSetting } from './selection/SelectSetting'
import { Settings } from './Settings'
import { ShortcutSetting } from './shortcuts/ShortcutSetting'

/**
 * Does nothing at first, so afterEach can call it even when a test fails before it has shown
 * anything.
 */
let leave = (): void => {}
afterEach(() => {
  leave()
  vi.restoreAllMocks()
})

/**
 * The exact name keeps a short label from also matching a button whose longer name contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Serves both as the fake service's delay and as a pause in which an unwanted update would have
 * time to appear.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve, 30))

/** A service that keeps the lists of two intents, of which the second has one entry, and takes its time. */
function keepMemories(...values: string[]) {
  // The intent and its only memory share one id, so listOf can find the list by the memId that a
  // request carries.
  const make = (memId: string, intentDisplayName: string, kept: string[]) => {
    const data = kept.map((value): SceneMemoryEntry => ({ key: value, value, type: 'common' }))
    return { intent: memId, intentDisplayName, memories: [{ memId, data }] }
  }
  const intents = [make('mail', '邮件', values), make('notice', '通知', ['先写时间'])]
  const tree = { taskType: 'writing', taskDisplayName: '写作', scenes: [{ sceneId: 's', intents }] }
  const listOf = (memId: unknown) => intents.find(({ intent }) => intent === memId)!.memories[0]!
  // Replaces the whole list, and only after the delay. Of two overlapping updates the later one
  // wins, with whatever entries it was sent.
  const update = vi.fn(async ({ memId, data }: Record<string, unknown>) => {
    await soon()
    listOf(memId).data = data as SceneMemoryEntry[]
  })
  fakeService({
    'taskMemory/list': async () => {
      // The copy is taken before the delay, so a read that overlaps an update answers with the old
      // list, as a slow service would. Cloning also keeps the component from sharing objects with
      // the fake.
      const answer = structuredClone({ memoryTree: [tree] })
      await soon()
      return answer
    },
    'taskMemory/update': update,
    'taskMemory/delete': ({ memId }) => void (listOf(memId).data = []),
  })
  // Reads what the fake has stored, not what the page shows.
  return { update, values: (memId = 'mail') => listOf(memId).data.map(({ value }) => value) }
}

// Two removals overlap here. Since an update sends the whole list, a second one made from the list
// as first shown would bring the first entry back.
test('memories that are removed quickly one after the other stay removed', async () => {
  fakeHost()
  const { values } = keepMemories('甲', '乙', '丙')
  leave = showForTest(<TaskMemory />)
  await expect.element(page.getByText('丙')).toBeVisible()
  // faster than any dialog closes
  for (const remove of document.querySelectorAll<HTMLElement>('li button[aria-label="删除"]')) {
    // Presses the buttons of 甲 and 乙 in one go and leaves 丙, so two confirmations are open
    // together.
    if (!remove.closest('li')?.textContent.includes('丙')) remove.click()
  }
  const confirm = '.ant-modal-confirm .ant-btn-dangerous'
  await expect.poll(() => document.querySelectorAll(confirm).length).toBe(2)
  // Both are confirmed without a pause, so the second removal starts while the first still waits
  // for the service.
  for (const each of document.querySelectorAll<HTMLElement>(confirm)) each.click()
  await expect.poll(values).toEqual(['丙'])
  await expect.element(page.getByText('甲')).not.toBeInTheDocument()
})

// Deleting the only entry empties the list while a new one is being written beside it. The editor
// must outlive that, and its text must go to 通知, not to the first intent.
test('what is being written stays when the last entry beside it is deleted, and is stored under its own scene', async () => {
  fakeHost()
  const { values } = keepMemories('甲')
  leave = showForTest(<TaskMemory />)
  await page.getByRole('radio', { name: '通知' }).click()
  await button('新增记忆').click()
  const field = page.getByRole('textbox', { name: '记忆内容' })
  await field.fill('写明地点')
  await button('删除').click()
  // antd puts a space between the two characters of such a button's label, which the pattern
  // allows for. Searching inside the dialog leaves out the delete button of the row.
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /删.?除/ })
    .click()
  await expect.poll(() => values('notice')).toEqual([])
  await expect.element(page.getByText('先写时间')).not.toBeInTheDocument()
  await expect.element(field).toHaveValue('写明地点')
  await button('保存').click()
  // Checks both lists: 甲 is untouched under the first intent, and the new text is the only entry
  // under the second.
  await expect.poll(() => [values(), values('notice')]).toEqual([['甲'], ['写明地点']])
  await expect.element(field).not.toBeInTheDocument()
})

test('a memory that the service refuses stays in its editor', async () => {
  fakeHost()
  const { update } = keepMemories('甲')
  // Only the first call is refused; the next one reaches the fake's own update and is stored.
  update.mockRejectedValueOnce(new Error('系统异常'))
  leave = showForTest(<TaskMemory />)
  await button('编辑').click()
  const field = page.getByRole('textbox', { name: '记忆内容' })
  await field.fill('新的写法')
  // Cancelling with changed text asks first, and going on with editing must keep the text for the
  // save that follows.
  await button('取消').click()
  await page.getByRole('button', { name: '继续编辑' }).click()
  await button('保存').click()
  await expect.poll(() => update.mock.calls.length).toBe(1)
  await expect.element(field).toHaveValue('新的写法')
  await field.click()
  // The second attempt is made with Enter in the field, so this covers the keyboard way of saving
  // as well as the retry.
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('修改成功')).toBeVisible()
  await expect.element(field).not.toBeInTheDocument()
})

// The source gives the conversation's id as the text '7'. The shorter list doesn't have it, and
// only the full list tells that it belongs to bot 3, so that list has to be asked and the ids
// matched across types.
test('a memory leads back to its conversation as the history does, which knows whom it was with', async () => {
  const host = fakeHost({ 'open:conversation': () => ({ success: true }) })
  fakeService({
    '/source': () => ({ chatId: '7', content: '喜欢短句', createTime: '' }),
    '/chat-list': () => [{ id: 6 }],
    '/all-chat-list': () => [{ id: 7, botId: 3 }],
  })
  leave = showForTest(<SourceButton reqId="r" />)
  await button('溯源').click()
  await button('定位到原对话').click()
  await expect.poll(() => host.heard('open:conversation')).toMatchObject([{ id: 7, botId: 3, reqId: 'r' }])
})

test('a profile that has not loaded is never saved; one that has keeps what has no field', async () => {
  fakeHost()
  const saved = vi.fn(() => ({ account: '1', avatar: 'a.png', nickname: '小周' }))
  // Fails until mockReturnValue below replaces this implementation, so the first load shows the
  // failure and the retry succeeds.
  const read = vi.fn<() => unknown>(() => {
    throw new Error('busy')
  })
  fakeService({ 'user/profile': () => read(), 'profile/update': saved, 'address/list': () => [] })
  leave = showForTest(<Profile />)
  await expect.element(page.getByText('个人资料加载失败，请重试')).toBeVisible()
  await expect.element(button('保存')).not.toBeInTheDocument()

  read.mockReturnValue({ nickname: '小明', avatar: 'a.png', birthday: '1990-02-28', location: '1,2', job: '教师' })
  await page.getByRole('button', { name: /重.?试/ }).click()
  await page.getByRole('textbox', { name: '昵称' }).fill('小周')
  await page.getByRole('button', { name: /保.?存/ }).click()
  // The call is undefined until the save happens, hence the polling. The location and job come
  // back exactly as they were read, while the avatar is not among what is sent.
  await expect
    .poll(() => saved.mock.calls[0])
    .toEqual([{ nickname: '小周', birthday: '1990-02-28', location: '1,2', job: '教师' }])
})

test('what is typed while the profile is saved stays; Enter takes a date, and leaving asks first', async () => {
  // A value for ssoSessionId is what makes the settings treat the user as signed in and offer the
  // profile.
  const host = fakeHost({ 'store:get': (key) => (key === 'ssoSessionId' ? 's' : undefined) })
  let answer = (_profile: object): void => {}
  // The save stays pending until the test calls answer, which leaves time to type in between.
  const save = vi.fn(() => new Promise((resolve) => (answer = resolve)))
  const read = { nickname: '小明', birthday: '1990-02-28' } // without a picture
  fakeService({ 'user/profile': () => read, 'profile/update': save, 'address/list': () => [] })
  leave = showForTest(<Settings />)
  const open = (name: string) =>
    page.getByRole('navigation', { name: '设置分类' }).getByRole('button', { name }).click()
  await open('个人资料')
  const [name, birthday] = [page.getByRole('textbox', { name: '昵称' }), page.getByRole('textbox', { name: '生日' })]
  await expect.element(name).toHaveValue('小明')
  await birthday.click()
  await birthday.fill('1991-03-01')
  // Enter in the date field must only accept the date; the check below makes sure that it doesn't
  // also submit the form.
  await userEvent.keyboard('{Enter}')
  await expect.element(birthday).toHaveValue('1991-03-01')
  expect(save).not.toHaveBeenCalled()

  await page.getByRole('button', { name: /保.?存/ }).click()
  await expect.poll(() => save.mock.calls.length).toBe(1)
  // Typed after the save was sent, so neither the answer nor the reload may overwrite it. Both
  // still carry the old nickname 小明.
  await name.fill('小周')
  answer({ ...read, account: '1' })
  await expect.element(page.getByText('修改成功')).toBeVisible()
  // Announces changed user data, as if the profile had been altered elsewhere; the pause gives a
  // wrong overwrite time to show.
  host.push('session:user-info-changed')
  await soon()
  await expect.element(name).toHaveValue('小周')

  // The changed nickname is not saved yet, so going to another section asks. The first time the
  // user stays and the text is kept; the second time it is given up and the section opens.
  await open('通用')
  await page.getByRole('button', { name: '继续编辑' }).click()
  await expect.element(name).toHaveValue('小周')
  await open('通用')
  await page
    .getByRole('button', { name: /^放.?弃$/ })
    .last()
    .click()
  await expect.element(page.getByRole('heading', { name: '通用' })).toBeVisible()
})

test('in a low window the calendar can still be turned to another year', async () => {
  // The height is what matters: with the save button scrolled to the lower edge, the calendar has
  // little room to open in.
  await page.viewport(980, 491)
  fakeHost({ 'store:get': (key) => (key === 'ssoSessionId' ? 's' : undefined) })
  fakeService({ 'user/profile': () => ({ nickname: '小明' }), 'address/list': () => [] })
  leave = showForTest(<Settings />)
  await page.getByRole('navigation', { name: '设置分类' }).getByRole('button', { name: '个人资料' }).click()
  page
    .getByRole('button', { name: /保.?存/ })
    .element()
    .scrollIntoView({ block: 'end' })
  await page.getByRole('textbox', { name: '生日' }).click()
  // A ratio of 1 demands that the whole button is in view, not merely a part of it.
  await expect.element(page.getByRole('button', { name: 'Last year' })).toBeInViewport({ ratio: 1 })
})

test('signed out, the settings offer what works', async () => {
  // An account id is stored but the session id is empty, which must count as signed out.
  fakeHost({ 'store:get': (key) => (key === 'account_id' ? '1' : '') })
  // The memory permission is granted, so the entry is missing because of the sign-in and not for
  // want of permission.
  fakeService({ permissions: () => ({ ondrel_memory_gray: true }) })
  leave = showForTest(<Settings />)
  const entries = page.getByRole('navigation', { name: '设置分类' })
  await expect.element(entries.getByRole('button', { name: '个人资料' })).not.toBeInTheDocument()
  await expect.element(entries.getByRole('button', { name: '记忆管理' })).not.toBeInTheDocument()
  await entries.getByRole('button', { name: '隐私与账户' }).click()
  await expect.element(page.getByRole('switch', { name: '使用情况统计' })).toBeVisible()
  await expect.element(page.getByText('退出登录')).not.toBeInTheDocument()
  await entries.getByRole('button', { name: '划词工具' }).click()
  // This skill comes from defaultArray, which stands in for the user's own list while nobody is
  // signed in.
  await expect.element(page.getByText('收藏').first()).toBeVisible()
  await expect.element(button('自定义添加')).not.toBeInTheDocument()
})

test('other pages hear of a memory switch with the press, and of the old state when it fails', async () => {
  const host = fakeHost()
  let answer: (isSaved: boolean) => void = () => {}
  const status = { enable: true, chatHistoryEnable: true, promptEnable: false }
  fakeService({
    'savedMemory/user/switch': () => status,
    'user/switch/enable': () =>
      new Promise<void>((resolve, reject) => {
        // Hands the outcome to the test: the request stays open until answer is called with true
        // or false.
        answer = (isSaved) => (isSaved ? resolve() : reject(new Error('系统异常')))
      }),
  })
  leave = showForTest(<Individuation />)
  const control = page.getByRole('switch', { name: '开启记忆' })
  await expect.element(control).toBeChecked()
  await control.click()
  // The message goes out while the request is still open, whereas the switch itself keeps showing
  // the saved state until the answer comes.
  await expect.poll(() => host.heard('session:memory-switched')).toEqual([{ ...status, enable: false }])
  await expect.element(control).toBeChecked()
  answer(false)
  await expect.poll(() => host.heard('session:memory-switched')).toEqual([status])
  await expect.element(control).toBeChecked()

  // the service has taken it, and only its answer was lost
  await control.click()
  await expect.poll(() => host.heard('session:memory-switched')).toEqual([{ ...status, enable: false }])
  // The service's state changes although the request then fails. The switch can only end up off if
  // the state is read again after the failure instead of being set back to the earlier value.
  status.enable = false
  answer(false)
  await expect.element(control).not.toBeChecked()
  expect(host.heard('session:memory-switched')).toEqual([status])
})

test('a refused preference says why, and the control shows what is in force', async () => {
  fakeHost({
    'preferences:get': () => DEFAULT_DESKTOP_PREFERENCES,
    'preferences:set': () => {
      throw new Error('请等待当前任务结束后再切换网络代理')
    },
  })
  fakeService({})
  leave = showForTest(<General openSection={() => {}} />)
  // Opens the list, moves to the next option and takes it, all by keyboard. The host then refuses,
  // so the earlier choice must be shown again.
  await userEvent.type(page.getByRole('combobox', { name: '网络代理' }), '{Enter}{ArrowDown}{Enter}')
  await expect.element(page.getByText('请等待当前任务结束后再切换网络代理')).toBeVisible()
  await expect.element(page.getByTitle('跟随系统').first()).toBeVisible()
})

test('the settings say what this desktop has no way for', async () => {
  fakeHost({ 'preferences:get': () => DEFAULT_DESKTOP_PREFERENCES, 'store:get': () => 'true' })
  fakeService({})
  window.missingDesktopTools = ['floatingBall', 'updates']
  leave = showForTest(
    <>
      <General openSection={() => {}} />
      <About />
    </>,
  )
  const ball = page.getByRole('switch', { name: '桌面悬浮球' })
  await expect.element(ball).toBeDisabled()
  await expect.element(ball).toHaveAttribute('title', '当前桌面（Wayland）暂不支持桌面悬浮球')
  await button('查看更新方式').click()
  await expect.element(page.getByText(/获取最新的代码/)).toBeVisible()
  // Set on the window that all tests here share, so it is taken away again for those that follow.
  delete window.missingDesktopTools
})

test('a refused shortcut leaves the one in force, and Tab leads out of the field', async () => {
  const shortcuts = {
    show: { shortcut: 'Alt+V', name: '快捷启动栏' },
    screenshot: { shortcut: 'Alt+X', name: '截图提问' },
  }
  const host = fakeHost({ 'shortcuts:get': () => shortcuts })
  leave = showForTest(<ShortcutSetting />)
  const [first, second] = [
    page.getByRole('textbox', { name: '快捷启动栏' }),
    page.getByRole('textbox', { name: '截图提问' }),
  ]
  await first.click()
  // The combination is sent when the first key is released; the later releases find nothing
  // recorded and send nothing more.
  await userEvent.keyboard('{Control>}{Shift>}k{/Shift}{/Control}')
  await expect.poll(() => host.heard('shortcuts:update')).toEqual([{ action: 'show', newShortcut: 'Ctrl+Shift+K' }])
  // The host's refusal brings the map that is in force, which replaces the new text shown in the
  // meantime.
  host.push('shortcuts:updated', { success: false, shortcuts, message: '' })
  await expect.element(first).toHaveValue('Alt+V')
  // A bare k records an empty combination and is turned down with a warning. Tab without modifiers
  // is left to the browser, so the focus moves on.
  await userEvent.keyboard('k{Tab}')
  await expect.element(second).toHaveFocus()
  await expect.element(first).toHaveValue('Alt+V')
})

test('a prompt that an example has replaced comes back by undoing', async () => {
  fakeHost()
  leave = showForTest(<CustomSkills onClosed={() => {}} onSaved={async () => {}} />)
  const [name, prompt] = [page.getByRole('textbox', { name: '名称' }), page.getByRole('textbox', { name: '提示词' })]
  await name.fill('润色')
  await prompt.fill('改得更短')
  await page.getByRole('button', { name: /周.?报/ }).click()
  await expect.element(prompt).toHaveValue('根据{selection}， 写一篇工作周报')
  await expect.element(name).toHaveValue('周报')
  // Control is held for two undo steps, after which both the prompt and the name that the example
  // replaced must be back.
  await userEvent.keyboard('{Control>}zz{/Control}')
  await expect.element(prompt).toHaveValue('改得更短')
  await expect.element(name).toHaveValue('润色')
})

test('the toolbar keeps its skills when the list cannot be loaded', async () => {
  const host = fakeHost({ 'store:get': (key) => (key === 'ssoSessionId' ? 's' : undefined) })
  fakeService({
    'textSelected/mine': () => {
      throw new Error('busy')
    },
  })
  leave = showForTest(<SelectSetting />)
  await expect.element(page.getByText('技能暂时无法加载')).toBeVisible()
  // A failed load must not write anything to the store, since an empty list there would replace
  // the skills known so far.
  expect(host.heard('store:set')).toBeUndefined()
})
