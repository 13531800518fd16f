/** Two capabilities are services of their own, which the conversation has to be set to before its question goes. */
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { buttonsInfo, type ChatDraft } from '../../../conversation'
import type { WritingPrompt } from '../../../../shared/service/prompts'
import { currentChatId, markedConversations, onAdoption, setServiceType, stayHere } from '../../../conversationList'
import { isCancelled } from '../../../shell/api'
import { popups } from '../../../shell/popups'
import { getWritePromptList } from '../promptsApi'

const { get } = getDefaultStore()

/** "answer_question" solves problems, "mark_homework" marks what was solved. */
type ProblemMode = 'answer_question' | 'mark_homework'

/** Conversations in which homework is marked. */
const marking = markedConversations('conversations-marking-homework')
/** Stands for the next new conversation, which begins with what was chosen last. */
const NEXT = 'next'
/** Counts what was chosen on this desk. */
const choicesAtom = atom(0)

/** How problems are answered in the open conversation. */
export const solvePromblemModeAtom = atom(
  (read): ProblemMode => {
    read(choicesAtom)
    return marking.has(read(currentChatId) || NEXT) ? 'mark_homework' : 'answer_question'
  },
  (read, write, mode: ProblemMode) => {
    for (const chatId of [NEXT, read(currentChatId)]) marking.mark(chatId, mode === 'mark_homework')
    write(choicesAtom, (count) => count + 1)
  },
)
// as it is shown here: another desk may have chosen since
onAdoption((chatId) => marking.mark(chatId, get(solvePromblemModeAtom) === 'mark_homework'))

const withService = new Set(['text_translation', 'answer_question'])

/** Empty until they have been loaded: the next question tries again. */
let services: WritingPrompt[] = []

async function findServices(): Promise<WritingPrompt[]> {
  // the first entry belongs to the writing forms
  if (services.length === 0) services = (await getWritePromptList())?.slice(1) ?? []
  return services
}

/** Loads the services when a capability is chosen that needs one. */
export function useServices(): void {
  const { buttonsName } = useAtomValue(buttonsInfo)
  useEffect(() => {
    if (!withService.has(buttonsName)) return
    findServices().catch((error: unknown) => {
      if (!isCancelled(error)) void popups.message.warning('功能配置加载失败，请重新选择')
    })
  }, [buttonsName])
}

function codeFor([translation, problems]: WritingPrompt[], buttonsName: string): string | undefined {
  if (buttonsName === 'text_translation') return translation?.code
  return problems?.children?.[get(solvePromblemModeAtom) === 'answer_question' ? 0 : 1]?.code
}

/** False, after a word to the user: the question can't go. */
export async function prepareService(draft: ChatDraft): Promise<boolean> {
  const { buttonsName } = draft.now.capability
  if (!withService.has(buttonsName)) return true
  const isStillHere = stayHere()
  const serviceType = codeFor(await findServices().catch(() => []), buttonsName)
  if (!isStillHere()) return false
  if (!serviceType) {
    void popups.message.warning('功能配置尚未就绪，请稍后重试')
    return false
  }
  try {
    const chatId = await draft.files.findConversation(isStillHere)
    draft.isSetToService = true
    await setServiceType({ chatId, serviceType })
    return true
  } catch (error) {
    if (!isCancelled(error)) void popups.message.warning('功能配置失败，请重试')
    return false
  }
}
