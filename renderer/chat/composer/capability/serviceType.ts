/** Two capabilities are services of their own, which the conversation has to be set to before its question goes. */
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { buttonsInfo, type ChatDraft } from '../../../conversation'
import type { WritingPrompt } from '../../../../shared/service/prompts'
import { currentChatId, onAdoption, setServiceType, stayHere } from '../../../conversationList'
import { isCancelled } from '../../../shell/api'
import { popups } from '../../../shell/popups'
import { persistedAtom } from '../../../shell/state/persistedAtom'
import { getWritePromptList } from '../promptsApi'

const { get, set } = getDefaultStore()

/** "answer_question" solves problems, "mark_homework" marks what was solved. */
type ProblemMode = 'answer_question' | 'mark_homework'

/** The next new conversation begins with what was chosen last. */
const NEXT = ''
const MOST_KEPT = 1000
/** Conversations in which homework is marked; the service doesn't tell it. */
const markingAtom = persistedAtom<readonly string[]>('markingConversations', [])

const isMarking = (chatId: string): boolean => get(markingAtom).includes(chatId)
const keepMode = (mode: ProblemMode, ...chatIds: string[]): void =>
  set(markingAtom, (known) => {
    const others = known.filter((chatId) => !chatIds.includes(chatId))
    return mode === 'mark_homework' ? [...new Set(chatIds), ...others].slice(0, MOST_KEPT) : others
  })

/** How problems are answered in the open conversation. */
export const solvePromblemModeAtom = atom(
  (read): ProblemMode =>
    read(markingAtom).includes(String(read(currentChatId))) ? 'mark_homework' : 'answer_question',
  (_read, _write, mode: ProblemMode) => keepMode(mode, NEXT, String(get(currentChatId))),
)
onAdoption((chatId) => {
  if (isMarking(NEXT)) keepMode('mark_homework', String(chatId))
})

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
