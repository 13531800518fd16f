import { TRANSLATE_LANGUAGES } from '../../markdown'

export interface LanguagePair {
  current?: string
  target?: string
}

export const isLanguage = (code: string): boolean => TRANSLATE_LANGUAGES.some(({ value }) => value === code)

/** Of pictures. */
export const PICTURE_LANGUAGES = ['cn', 'en', 'ko', 'ja'].flatMap((code) =>
  TRANSLATE_LANGUAGES.filter(({ value }) => value === code),
)

/** Pictures are translated from or into Chinese: where neither is, the target becomes it. */
export function choosePictureLanguage(pair: LanguagePair, change: LanguagePair): LanguagePair {
  const chosen = { ...pair, ...change }
  const isForeign = [chosen.current, chosen.target].every((code) => code !== undefined && code !== 'cn')
  return isForeign ? { ...chosen, target: 'cn' } : chosen
}

/** Why nothing can be translated between them. */
export function refusalOfPair({ current, target }: LanguagePair): string | undefined {
  if (!current) return '请选择源语种'
  if (!target) return '请选择目标语种'
  return current === target ? '目标语种与源语种一致，请重新选择' : undefined
}
