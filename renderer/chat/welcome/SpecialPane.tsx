import { useAtomValue } from 'jotai'
import type { ComponentType } from 'react'
import { openDraft } from '../../conversation'
import { HotTopicList } from './HotTopicList'
import { ImageGenExamples } from './ImageGenExamples'
import { NewAiSearch } from './NewAiSearch'
import { specialPageTypeAtom } from './state'
import { StudyExamples } from './StudyExamples'
import { TranslationExamples } from './TranslationExamples'
import { WriteFormTemplates } from './WriteFormTemplates'

/** Puts a text into the composer, which the user goes on with. @param blank from where to where it is to be filled in */
export type ChangeInput = (text: string, blank?: readonly [number, number]) => void

interface SpecialPaneProps {
  changeInput: ChangeInput
  readingHistory?: ComponentType
  slideTemplates?: ComponentType
  /** It can take a form over. */
  hasWritingEditor: boolean
}

/** Examples for the chosen capability. */
export function SpecialPane({
  changeInput,
  readingHistory: ReadingHistory,
  slideTemplates: SlideTemplates,
  hasWritingEditor,
}: SpecialPaneProps) {
  const type = useAtomValue(specialPageTypeAtom)
  if (type === 'aiSearch') return <NewAiSearch changeInput={changeInput} />
  if (type === 'imageGenPage') return <ImageGenExamples changeInput={changeInput} />
  if (type === 'contentPage') return <HotTopicList changeInput={changeInput} />
  if (type === 'answerQuestion') return <StudyExamples changeInput={changeInput} />
  if (type === 'textTranslation') return <TranslationExamples changeInput={changeInput} />
  if (type === 'pptPage') return SlideTemplates && <SlideTemplates />
  if (type === 'helpRead') return ReadingHistory && <ReadingHistory />
  if (type !== 'generalWrite') return null
  return (
    <WriteFormTemplates
      changeInput={changeInput}
      onVedrixChange={(form) => hasWritingEditor && openDraft().add({ writingForm: form && { ...form } })}
    />
  )
}
