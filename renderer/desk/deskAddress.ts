import { endAuthorisation } from '../conversation'
import { chatIdFromQuery } from '../conversationList'
import { configuration } from '../shell/configuration'
import { popups } from '../shell/popups'
import { setQueryString } from '../shell/utilities'
import { hasOwnWindow, runOperation } from './runOperation'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Together they name one conversation, see `openAsked`. */
const CONVERSATION = ['chatId', 'botId', 'personalityId', 'shareKey']

/** What else an address may ask for, by the name of its parameter. */
const WISHES: Record<string, (value: string, desk: WorkbenchDesk) => unknown> = {
  // anybody may make such a link, and only the user opens windows
  initPage: (buttonsName, desk) => hasOwnWindow(buttonsName) || runOperation(desk, { buttonsName }),
  // links of the service name research in this way, too
  tab: (tab, desk) => tab === 'ai_search' && runOperation(desk, { buttonsName: tab }),
  sharePlugin: (name, desk) => void openPlugin(name, desk),
  // from the maker of a plugin, who was asked to allow it
  code: (code, desk) => void returnToPlugin(code, desk),
  personalSpacePane: (_pane, desk) => desk.openSurface('space'),
}

const KNOWN = [...CONVERSATION, ...Object.keys(WISHES)]

/** Does what the page's address asks for, and takes it out: a reload doesn't ask again. */
export function followAddress(desk: WorkbenchDesk): void {
  const query = window.location.search
  if (!new URLSearchParams(query).get('code')) endAuthorisation()
  if (!query) return
  const done = Object.fromEntries(KNOWN.map((name) => [name, '']))
  window.history.replaceState(window.history.state, '', setQueryString(done))
  follow(desk, new URLSearchParams(query))
}

/** A link to the desk leads on in this one: a second desk would hide it, with what is typed and running there. */
export function followLinks(desk: WorkbenchDesk): () => void {
  const handleClick = (event: MouseEvent): void => {
    if (event.defaultPrevented || event.ctrlKey || event.metaKey || event.shiftKey) return
    const link = event.target instanceof Element && event.target.closest('a[href]')
    const address = link instanceof HTMLAnchorElement ? URL.parse(link.href) : null
    if (address?.origin !== configuration.serviceOrigin || address.pathname !== '/desk') return
    if (!KNOWN.some((name) => address.searchParams.get(name))) return
    event.preventDefault()
    follow(desk, address.searchParams)
  }
  document.addEventListener('click', handleClick)
  return () => document.removeEventListener('click', handleClick)
}

export function follow(desk: WorkbenchDesk, asked: URLSearchParams): void {
  openAsked(desk, asked)
  for (const [name, fulfil] of Object.entries(WISHES)) {
    const value = asked.get(name)
    if (value) fulfil(value, desk)
  }
}

const plugins = () => import('../plugins')

async function openPlugin(name: string, desk: WorkbenchDesk): Promise<void> {
  const { pluginNamed, wishPlugin } = await plugins()
  const pluginId = pluginNamed(name)
  if (!pluginId) void popups.message.error('没有这个插件')
  else if (desk.newTask('chat')) wishPlugin(pluginId)
}

/** The conversation goes on where it was when the plugin had to be allowed. */
async function returnToPlugin(code: string, desk: WorkbenchDesk): Promise<void> {
  const { returnFromConsent, wishPlugin } = await plugins()
  const place = await returnFromConsent(code)
  if (!place) return
  const { dialogId, botId, selectedPluginIds } = place
  if (botId) void desk.openCompanion({ chatId: dialogId, botId })
  else if (dialogId) void desk.openHistory({ id: dialogId })
  else if (desk.newTask('chat')) wishPlugin(String(selectedPluginIds[0] ?? ''))
}

/** An agent or a character without a conversation gets one. */
function openAsked(desk: WorkbenchDesk, asked: URLSearchParams): void {
  const read = (name: string): string | undefined => asked.get(name) || undefined
  const chatId = chatIdFromQuery(asked)
  const companion = { botId: read('botId'), personalityId: read('personalityId'), shareKey: read('shareKey') }
  if (Object.values(companion).some(Boolean)) {
    void desk.openCompanion({ chatId, ...companion })
  } else if (chatId !== undefined) void desk.openHistory({ id: chatId })
}
