/** The prompts that the user is offered for a text that begins with "/". */
import { atom, getDefaultStore } from 'jotai'
import { debounce } from 'lodash-es'
import type { SlashPrompt } from '../../../shared/service/prompts'
import { getAskPrompt } from './promptsApi'
import { isCancelled } from '../../shell/api'
import { questionAtom } from '../../conversation'
import { askPrompts, askPromptsVisible, isFirstAccess } from './state'
import { isBotMode } from '../../conversationList'
import { composerTexts } from './texts'

const SLASH_PROMPT_DEBOUNCE = 200
const { get, set } = getDefaultStore()

const isSlashText = (text: string): boolean => text.startsWith('/')

export const textOf = ({ content, title }: SlashPrompt): string => content || title || ''

const noPrompts: SlashPrompt[] = []
/** Empty while there is nothing to show. */
export const shownPromptsAtom = atom((get) => {
  if (!get(askPromptsVisible) || get(isBotMode) || !isSlashText(get(questionAtom))) return noPrompts
  const { recommend_prompts = [], user_prompts = [] } = get(askPrompts)
  return [...recommend_prompts, ...user_prompts].filter(textOf)
})

/** Follows the typed text; one for each composer. */
export function slashPromptLoader() {
  const isFirst = get(isFirstAccess)
  let newest = 0

  const load = async (keyword: string): Promise<void> => {
    const turn = ++newest
    try {
      const found = await getAskPrompt({ isFirst, keyword })
      if (found && turn === newest) set(askPrompts, found)
    } catch (error) {
      if (isCancelled(error) || turn !== newest) return
      set(askPrompts, { recommend_prompts: [], user_prompts: [] })
      console.warn(composerTexts.templateListError, error)
    }
  }
  // at once for the "/", and again for what was typed meanwhile
  const loadSoon = debounce((keyword: string) => void load(keyword), SLASH_PROMPT_DEBOUNCE, { leading: true })

  return (text: string): void => {
    const isSlash = isSlashText(text)
    if (text === '/') set(isFirstAccess, 1)
    if (get(askPromptsVisible) !== isSlash) set(askPromptsVisible, isSlash)
    if (isSlash) loadSoon(text.slice(1))
  }
}
