import { type ActiveVcn, vcnOther } from '../voices'
import type { VoiceSettings } from './synthesis'

export type SpokenLanguage = 'cn' | 'en' | 'ja' | 'ko' | 'ru'

const count = (text: string, letters: RegExp): number => text.match(letters)?.length ?? 0

/** The language that most of a text is written in. */
export function languageOf(text: string): SpokenLanguage {
  const han = count(text, /\p{Script=Han}/gu)
  const kana = count(text, /[\p{Script=Hiragana}\p{Script=Katakana}]/gu)
  if (kana > han / 4) return 'ja'
  // a word of letters says about as much as one character
  const found = [
    ['cn', han],
    ['en', count(text, /\p{Script=Latin}{2,}/gu)],
    ['ko', count(text, /\p{Script=Hangul}+/gu)],
    ['ru', count(text, /\p{Script=Cyrillic}+/gu)],
  ] as const
  return found.reduce((most, one) => (one[1] > most[1] ? one : most))[0]
}

const others: Record<string, string> = { ja: 'Japan', ko: 'Korea', ru: 'Russia' }

/** The user's voice for a text of this language. What has no voice of its own is read by the Chinese one. */
export function voiceFor(language: string, { cn, cnResId, en, speed }: ActiveVcn): VoiceSettings {
  if (language === 'en') return { vcn: en, speed }
  const other = vcnOther.find(({ type }) => type === others[language])
  return other ? { vcn: other.vcn, speed } : { vcn: cn, resource: cnResId, speed }
}
