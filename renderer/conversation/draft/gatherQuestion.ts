/** What goes along with every question of the open conversation. */
import { getDefaultStore } from 'jotai'
import {
  currentBotId,
  isBotMode,
  useAiCharacterStore,
  useBotStore,
  useNormalChatInfoStore,
} from '../../conversationList'
import { permissionAtom } from '../../shell/state/account'
import { chatTypeAtom } from '../../uploads'
import type { Question } from '../asking/question'
import { chatWithDeepThinkAtom, chatWithSearchAtom } from '../choices'
import { chatWithTaskMemoryAtom, openMemoryChatAtom } from '../memory'
import { enabledPluginIds } from '../plugins'
import { storyRolesAtom } from '../storyRoles'

const { get } = getDefaultStore()

/** What holds for every question of the conversation: whose it is, and what the user has set. */
export const gatherSettings = (): Partial<Question> => ({
  fileKind: get(chatTypeAtom).type,
  memory: { remembers: get(openMemoryChatAtom), task: get(chatWithTaskMemoryAtom) ?? {} },
  switches: { thinksDeeply: Boolean(get(chatWithDeepThinkAtom)), searches: get(chatWithSearchAtom) },
  agent: gatherAgent(),
  character: gatherCharacter(),
  plugins: gatherPlugins(),
})

/** Those of the conversation; a draft adds what was chosen for its question. */
function gatherPlugins(): Question['plugins'] {
  const enabled = get(enabledPluginIds)
  return enabled ? { selected: [], enabled } : undefined
}

function gatherAgent(): Question['agent'] {
  const id = get(currentBotId)
  if (!get(isBotMode) || !id) return undefined
  const { channel = '', version = 0 } = useBotStore.getState().botDetailInfo ?? {}
  const roles = get(storyRolesAtom).map(({ name }) => name)
  return { id, channel, version, thinkMode: get(chatWithDeepThinkAtom), ...(roles.length > 0 && { roles }) }
}

function gatherCharacter(): Question['character'] {
  const { isAiMode, personalityId: id, personalityDetail } = useAiCharacterStore.getState()
  return isAiMode && id ? { id, hasVideo: personalityDetail.vms_enable === 1 } : undefined
}

/** A conversation of reports goes on with reports. */
const REPORTS = 3
/** Its questions are only searched for. */
const SEARCHES = 4

/** Whether research is answered by a report. */
function asksForReport(capability: string): boolean {
  if (get(isBotMode) || useAiCharacterStore.getState().isAiMode) return false
  const { specialType } = useNormalChatInfoStore.getState().normalChatInfo
  if (specialType === REPORTS) return true
  const isResearch = capability === 'ai_search' && specialType !== SEARCHES
  return isResearch && Boolean(get(permissionAtom).deep_report)
}

/** A question that stands for itself: what waits in the composer stays there. */
export const gatherQuestion = (text: string, capability = ''): Question => ({
  ...gatherSettings(),
  text,
  capability,
  ...(capability !== 'ai_search_deep' && asksForReport(capability) && { deepReport: 'v2' }),
})
