export { AskWindow } from './AskWindow'
export type { AskWindowProps, SendQuestion, VoiceInput } from './props'
export { writeQuestion } from './questionText'
export { useVedrixPromptDataStore, useVedrixStore } from './stores'
