import { atom } from 'jotai'

export const showWelcomeAtom = atom(false)
export const specialPageTypeAtom = atom<
  'adPage' | 'aiSearch' | 'generalWrite' | 'answerQuestion' | 'textTranslation' | 'imageGenPage' | 'helpRead'
>('adPage')
