import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { openDraftAtom } from '../conversation'
import { Section } from '../shell/ui/page/Section'
import { PptTemplateCards } from './PptTemplateCards'
import { templateAtom } from './template'
import { slideTexts } from './texts'

/** Under the composer while the next question asks for slides: it goes with the chosen template. */
export function PptTemplatePicker() {
  const draft = useAtomValue(openDraftAtom)
  const { slideTemplate } = useAtomValue(draft.content).additions
  const template = useAtomValue(templateAtom)
  useEffect(() => {
    if (template && slideTemplate !== template) draft.add({ slideTemplate: template })
  }, [draft, slideTemplate, template])
  return (
    <Section title={slideTexts.choosePptTemplate}>
      <PptTemplateCards />
    </Section>
  )
}
