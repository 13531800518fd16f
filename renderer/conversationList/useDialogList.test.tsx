/*
 * Runs the list operations in a browser page against a fake service. `Screen` draws nothing and
 * only passes the hooks' functions on to the tests through `operations`. Requests to create a
 * conversation wait in `creations` until a test answers them, so a test decides what happens in
 * between. The atoms live in the default store and outlast the root, which is why they are set
 * back after each test.
 */
import { App } from 'antd'
import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { reportAnswer } from './answering'
import { choose } from './openConversation'
import { currentBotId, currentChatId, dialogListAtom, isBotMode } from './state'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { PopupHolder } from '../shell/popups'
import { useDialogList } from './useDialogList'
import { useForceCreateDialog } from './useForceCreateDialog'

const { get, set } = getDefaultStore()
type Operations = ReturnType<typeof useDialogList> & ReturnType<typeof useForceCreateDialog>

let root: Root
let operations: Operations | undefined
let creations: ((item: object) => void)[]

function Screen() {
  const list = useDialogList()
  const creation = useForceCreateDialog()
  useEffect(() => {
    operations = { ...list, ...creation }
  })
  return null
}

beforeEach(async () => {
  creations = []
  operations = undefined
  fakeHost()
  fakeService({
    '/create-chat-list': () => new Promise((resolve) => creations.push(resolve)),
    '/v2/chat-list': () => [null, { id: 3 }, { id: 1 }],
    '/all-chat-list': () => [{ id: 8, botId: 2 }],
  })
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <App component={false}>
      <PopupHolder />
      <Screen />
    </App>,
  )
  // The first render and its effect come after `render` has returned, so the tests wait until the
  // functions are there.
  await expect.poll(() => operations).toBeDefined()
})
afterEach(() => {
  root.unmount()
  document.body.replaceChildren()
  for (const selection of [currentChatId, currentBotId]) set(selection, '')
  set(isBotMode, false)
  // The test of a running answer leaves it incomplete, and that would block creation in whatever
  // runs next.
  reportAnswer('chat', { loading: false, complete: true })
})

test('the list selects its newest conversation unless it was loaded for another reason; empty entries are left out', async () => {
  await operations!.getDialogList('rename')
  // Of three entries one is null, so two remain. 'rename' is among the reasons that keep the
  // selection, here the empty one.
  expect([get(dialogListAtom).length, get(currentChatId)]).toEqual([2, ''])
  await operations!.getDialogList()
  expect(get(currentChatId)).toBe(3)
})

test('a conversation that was forced is not selected once the user has gone elsewhere', async () => {
  const onCreated = vi.fn()
  operations!.forceCreateDialog(onCreated)
  operations!.forceCreateDialog(onCreated)
  // The second call finds the first still creating and sends no request of its own.
  await expect.poll(() => creations).toHaveLength(1)
  // Opening conversation 1 gives up the pending creation: 5 is ignored when it arrives, and the
  // next call may send its request at once.
  choose({ chatId: 1 })
  creations[0]?.({ id: 5 })

  operations!.forceCreateDialog(onCreated)
  await expect.poll(() => creations).toHaveLength(2)
  creations[1]?.({ id: 6 })
  // Only 6 is reported, though `onCreated` was handed over with 5 as well.
  await expect.poll(() => onCreated.mock.calls).toEqual([[6]])
  expect(get(currentChatId)).toBe(6)
})

test('a running answer keeps its conversation', async () => {
  reportAnswer('chat', { loading: false, complete: false })
  await operations!.createNewDialog()
  await expect.element(page.getByText('对话进行中，请稍后再试')).toBeVisible()
  expect(creations).toHaveLength(0)
})
