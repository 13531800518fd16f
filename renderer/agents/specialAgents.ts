/** Agents that are no conversations but doors to other places. */
import type { Id } from '../../shared/service/endpoint'
import { configuration } from '../shell/configuration'
import { config } from '../shell/environment'
import { ask } from '../shell/host'
import { openLink } from '../shell/openLink'
import { openPartnerSite } from '../shell/partnerSites'
import { popups } from '../shell/popups'
import { maiyadaoLogin } from './agentsApi'

const { partners, serviceOrigin } = configuration

/** What they do when they are opened. */
const botSpecialJumpMap = new Map<string, () => void | Promise<void>>([
  ['2973801', () => openCapability('ai_search')],
  ['2468977', () => openCapability('ppt_generation')],
  ['2468987', () => openCapability('zq_melvar')],
  ['2163210', () => openLink(`${serviceOrigin}/zidezeze/oauth/send-redirect/vornex_melvar`)],
  ['2468997', openPartnerChat],
  ['2546695', () => openPartnerSite(partners.resume)],
])

/** True: the agent leads somewhere else, and the way there has begun. */
export function judgeBotSpecialJump(botId: Id | undefined): boolean {
  const open = botSpecialJumpMap.get(String(botId))
  if (!open) return false
  Promise.resolve(open()).catch((error: unknown) => {
    console.warn('A special agent did not open', error)
    void popups.message.error('没能打开，请重试')
  })
  return true
}

/** The composer is on the desk, whatever the tab shows now. */
async function openCapability(buttonsName: string): Promise<void> {
  const { success, error } = await ask('navigate:local', 'desk', { buttonsName })
  if (!success) throw new Error(error)
}

async function openPartnerChat(): Promise<void> {
  const address = config.ENV === 'prod' ? partners.chat : partners.demoChat
  try {
    const accessToken = new URL((await maiyadaoLogin()) ?? '').searchParams.get('accessToken') ?? ''
    openLink(`${address}?${new URLSearchParams({ accessToken })}`)
  } catch (error) {
    console.warn('The partner did not sign the user in', error)
    openLink(partners.chat)
  }
}

/** Opens the site where agents are made. */
export function jumpMiravelBotCenter({ operation }: { operation: 'create' | 'botcenter' }): void {
  const query = operation === 'create' ? 'createAgent=true&register_from=ondrel' : 'register_from=ondrel'
  openLink(`${config.AGENT_URL}/home?${query}`)
}
