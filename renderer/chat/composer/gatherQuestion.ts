/*
 * Collects from the stores all that goes with a question. The functions build on one another:
 * gatherSettings gives what holds for the conversation, gatherQuestion adds text, capability and
 * the wish for a report, and gatherDraft adds what lies in the composer. State is read when they
 * are called, outside React, so a result is a snapshot and doesn't follow later changes. A
 * question sent on its own must use gatherQuestion, or the draft's files and quote would go with
 * it.
 */
import { getDefaultStore } from 'jotai'
import {
  askPptTemplateType,
  chatWithDeepThinkAtom,
  chatWithSearchAtom,
  chatWithTaskMemoryAtom,
  firstText,
  openMemoryChatAtom,
  type Question,
} from '../../conversation'
import {
  currentBotId,
  isBotMode,
  useAiCharacterStore,
  useBotStore,
  useNormalChatInfoStore,
} from '../../conversationList'
import { useQuoteStore } from '../../markdown'
import { storyRolesAtom } from '../widgets/companions/storyRoles'
import { gatherWriting } from './brandedWriting'
import { enabledPluginIds, selectedPluginIds, usesPluginAtom } from '../../plugins'
import { permissionAtom } from '../../shell/state/account'
import { attachedFilesAtom, botChoosedFileInfo, chatTypeAtom, uploadedNoramalPicFileAtom } from '../../uploads'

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

/**
 * Undefined while plugins aren't in use, even if some are still selected.
 */
function gatherPlugins(): Question['plugins'] {
  const [selected, enabled] = [get(selectedPluginIds), get(enabledPluginIds)]
  return get(usesPluginAtom) ? { selected, enabled } : undefined
}

function gatherAgent(): Question['agent'] {
  const id = get(currentBotId)
  // An id alone isn't enough: outside bot mode the question goes without an agent.
  if (!get(isBotMode) || !id) return undefined
  const { channel = '', version = 0 } = useBotStore.getState().botDetailInfo ?? {}
  const roles = get(storyRolesAtom).map(({ name }) => name)
  // The roles key is left out when there are none, rather than sent as an empty list.
  return { id, channel, version, thinkMode: get(chatWithDeepThinkAtom), ...(roles.length > 0 && { roles }) }
}

function gatherCharacter(): Question['character'] {
  const { isAiMode, personalityId: id, personalityDetail } = useAiCharacterStore.getState()
  // Needs both the mode and an id; hasVideo is true only for exactly 1, so a missing value counts
  // as no video.
  return isAiMode && id ? { id, hasVideo: personalityDetail.vms_enable === 1 } : undefined
}

/** A conversation of reports goes on with reports. */
const REPORTS = 3
/** Its questions are only searched for. */
const SEARCHES = 4

/** Whether research is answered by a report. */
export function asksForReport(capability: string): boolean {
  // Agents and characters come first, so they never get a report, whatever the conversation's
  // type.
  if (get(isBotMode) || useAiCharacterStore.getState().isAiMode) return false
  const { specialType } = useNormalChatInfoStore.getState().normalChatInfo
  // Decided before the capability is looked at: in a conversation of type 3 even a question with
  // capability "" asks for a report. gatherQuestion makes one exception, for ai_search_deep.
  if (specialType === REPORTS) return true
  // With "ai_search", type 4 gives false; another type, or none, leaves it to the account's
  // deep_report permission.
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

/** The composer's question, with all that lies there beside it. */
export function gatherDraft(text: string, capability: string): Question {
  // The keys spread in later replace those of the base question. The agent is copied with the
  // chosen file's id only if there is an agent, so a leftover choice can't create one.
  const question = gatherQuestion(text, capability)
  const agentFile = firstText(get(botChoosedFileInfo)?.id)
  return {
    ...question,
    ...(question.agent && agentFile && { agent: { ...question.agent, fileId: agentFile } }),
    quote: useQuoteStore.getState().quoteContent,
    files: get(attachedFilesAtom).map((file) => ({ ...file, fileId: file.fileId ?? undefined })),
    pictures: get(uploadedNoramalPicFileAtom),
    slideTemplate: get(askPptTemplateType),
    ...(capability === 'zq_melvar' && { writing: gatherWriting() }),
  }
}
