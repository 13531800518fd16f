import { getDefaultStore } from 'jotai'
import type { TaskSearchRow } from '../../shared/channels/workbench'
import type { ChatListItem } from '../../shared/service/conversations'
import { eventBus } from '../shell/eventBus'
import { onPush, tell } from '../shell/host'
import { BrantCollector } from '../shell/statistics'
import {
  chatIdFromQuery,
  conversationName,
  dialogListAtom,
  forgetDeleted,
  mayLeave,
  refreshConversations,
} from '../conversationList'
import { follow, followAddress, followLinks } from './deskAddress'
import { receiveFiles } from './receiveFiles'
import { runOperation } from './runOperation'
import type { WorkbenchDesk } from './WorkbenchDesk'

const rowsOf = (list: readonly ChatListItem[]): TaskSearchRow[] =>
  list.map((item) => ({ id: item.id, title: conversationName(item) || '未命名对话' }))

/** The history search gets the known conversations at once, and the present ones when they differ. */
async function answerSearch(id: string): Promise<void> {
  const known = getDefaultStore().get(dialogListAtom)
  if (known.length > 0) tell('task-search:data', { id, rows: rowsOf(known) })
  try {
    const list = await refreshConversations()
    if (known.length === 0 || list !== known) tell('task-search:data', { id, rows: rowsOf(list) })
  } catch {
    if (known.length === 0) tell('task-search:data', { id, rows: null })
  }
}

/** Lets other windows work with the desk, and tells the host that it may hand over what it held back for it. */
export function connectToHost(desk: WorkbenchDesk): () => void {
  const ends = [
    onPush('workbench:sidebar-toggled', () => desk.toggleSidebar()),
    onPush('task-search:request', (id) => void answerSearch(id)),
    onPush('desk:open-conversation', (payload) => {
      // entries of the history are only read, the agent center's go on
      const { id: chatId, botId, __originRoute } = payload
      if (botId && __originRoute === 'botcenter') void desk.openCompanion({ chatId, botId })
      else void desk.openHistory(payload)
    }),
    onPush('desk:open-character-chat', ({ chatId, personalityId }) => {
      if (personalityId) void desk.openCompanion({ chatId, personalityId })
    }),
    onPush('desk:agent-dialog', (agent) => {
      const botId = agent instanceof Object && 'botId' in agent ? agent.botId : undefined
      if (typeof botId === 'number' || typeof botId === 'string') void desk.openCompanion({ botId })
    }),
    onPush('desk:open-home', async () => {
      if (await mayLeave({ chatId: '', mode: 'work' })) desk.newTask('work')
    }),
    onPush('desk:open-personal-space', () => void desk.openSurface('space')),
    eventBus.on('handleOperationClick', (operation) => runOperation(desk, operation)),
    onPush('desk:operation', ({ buttonsName = '', force }) => runOperation(desk, { buttonsName, force })),
    onPush('desk:question', (request) => desk.takeQuestion(request.question)),
    onPush('desk:prompt', (prompt) => desk.whenIdle(() => desk.takePrompt(prompt))),
    onPush('desk:upload-files', (files) => receiveFiles(desk, files)),
    onPush('desk:ask-about-files', async (files, capability) => {
      const { takeHandedFiles } = await import('../space/files/askAboutFiles')
      await takeHandedFiles(files, capability)
    }),
    onPush('desk:chat-id', (query) => {
      const id = chatIdFromQuery(query)
      if (id !== undefined) void desk.openHistory({ id })
    }),
    onPush('desk:conversations-changed', (deleted = []) => {
      forgetDeleted(deleted)
      void desk.reloadHistory({ changed: true })
    }),
    onPush('statistics:session-changed', () => desk.resetSession()),
    followLinks(desk),
    onPush('desk:follow-link', (query) => follow(desk, new URLSearchParams(query))),
    // windows without a statistics client have their usage recorded here
    onPush('telemetry:event', ({ eid, params }) => BrantCollector.onEvent(String(eid), { ...params })),
  ]
  followAddress(desk)
  // only now: the host answers at once
  tell('page:ready')
  tell('desk:ready')
  // the host takes the desk for gone as soon as the address names another page, which may never have come
  const handleReturn = (): void => {
    if (/^#\/?desk(\?|$)/.test(window.location.hash)) tell('desk:ready')
  }
  window.addEventListener('hashchange', handleReturn)
  return () => {
    window.removeEventListener('hashchange', handleReturn)
    for (const end of ends) end()
  }
}
