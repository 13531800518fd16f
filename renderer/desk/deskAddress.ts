import { chatIdFromQuery } from '../conversationList'
import { setQueryString } from '../shell/utilities'
import { takeTables } from '../space'
import { hasOwnWindow, runOperation } from './runOperation'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Together they name one conversation, see `openAsked`. */
const CONVERSATION = ['chatId', 'botId', 'personalityId', 'shareKey', 'takeFile']

/** What else an address may ask for, by the name of its parameter. */
const WISHES: Record<string, (value: string, desk: WorkbenchDesk) => unknown> = {
  // anybody may make such a link, and only the user opens windows
  initPage: (buttonsName, desk) => hasOwnWindow(buttonsName) || runOperation(desk, { buttonsName }),
  // links of the service name research in this way, too
  tab: (tab, desk) => tab === 'ai_search' && runOperation(desk, { buttonsName: tab }),
  personalSpacePane: (_pane, desk) => desk.openSurface('space'),
}

/** Does what the page's address asks for, and takes it out: a reload doesn't ask again. */
export function followAddress(desk: WorkbenchDesk): void {
  const query = window.location.search
  if (!query) return
  const done = Object.fromEntries([...CONVERSATION, ...Object.keys(WISHES)].map((name) => [name, '']))
  window.history.replaceState(window.history.state, '', setQueryString(done))
  const asked = new URLSearchParams(query)
  openAsked(desk, asked)
  for (const [name, follow] of Object.entries(WISHES)) {
    const value = asked.get(name)
    if (value) follow(value, desk)
  }
}

/** An agent or a character without a conversation gets one. */
function openAsked(desk: WorkbenchDesk, asked: URLSearchParams): void {
  const read = (name: string): string | undefined => asked.get(name) || undefined
  const chatId = chatIdFromQuery(asked)
  const companion = { botId: read('botId'), personalityId: read('personalityId'), shareKey: read('shareKey') }
  if (Object.values(companion).some(Boolean)) {
    const files = read('takeFile') === '1' ? takeTables() : undefined
    void desk.openCompanion({ chatId, ...companion, files })
  } else if (chatId !== undefined) void desk.openHistory({ id: chatId })
}
