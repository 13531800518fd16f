/*
 * Decides whether an answer can be read aloud and joins that with the state of its playback. The
 * answer's sid ties the two together: it selects the state that is watched and names what the
 * speaker toggles. The bot, the account and the plugin in use have a say in the offer.
 */
import { useAtomValue } from 'jotai'
import { type ChatAnswerRecord, firstText, usesPluginAtom } from '../../conversation'
import { useBotStore } from '../../conversationList'
import { permissionAtom } from '../../shell/state/account'
import { answerSpeaker, useReadAloud } from '../../speech'
import { canReadAloud } from './canReadAloud'

const LANGUAGES = ['zh', 'cn', 'en', 'ja', 'ko', 'ru']

interface ReadButton {
  playing: boolean
  loading: boolean
  /** Absent: reading aloud isn't offered. */
  onRead?: () => void
}

/** The button that reads an answer aloud. Of the newer protocol's answers the text tells the language. */
export function useReadButton(answer: ChatAnswerRecord | null, text: string, isNewLineHistory: boolean): ReadButton {
  const sid = firstText(answer?.sid)
  const state = useReadAloud(sid)
  const { channel } = useBotStore((store) => store.botDetailInfo) ?? {}
  const { accountType } = useAtomValue(permissionAtom)
  const usedPlugin = useAtomValue(usesPluginAtom)
  // An older answer without `tts` counts as Chinese; a newer one gets '', which is in no list.
  const language = answer?.tts ?? (isNewLineHistory ? '' : 'zh')
  const isTtsLanguage = LANGUAGES.includes(language)
  const isOffered =
    sid !== '' &&
    text.trim() !== '' &&
    canReadAloud({
      isTtsLanguage,
      isNewLineHistory,
      hasReadableMessage: true,
      botChannel: channel,
      usedPlugin,
      accountType: Number(accountType),
      protocolType: answer?.protocolType,
    })
  // The state is still returned, only without `onRead`.
  if (!isOffered) return state
  return {
    ...state,
    // Only a language that the answer itself names is passed on, not the assumed 'zh'.
    onRead: () => answerSpeaker.toggle({ sid, text, language: answer?.tts && isTtsLanguage ? answer.tts : undefined }),
  }
}
