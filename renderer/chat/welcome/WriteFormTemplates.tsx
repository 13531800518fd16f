/*
 * Shows writing forms in a scrolling area with one tab per section, and puts the chosen form into
 * the composer. The active tab is set from two sides: a click on a tab scrolls to its section, and
 * scrolling marks the section that fills the view most. Choosing a form feeds three receivers from
 * one template: the owner through onVedrixChange, the text nodes store, and the composer through
 * changeInput.
 */
import { useRef, useState } from 'react'
import type { WritingPrompt } from '../../../shared/service/prompts'
import { Card } from '../../shell/ui/page/Card'
import { Chips } from '../../shell/ui/page/Chips'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Picture } from '../../shell/ui/things/Picture'
import { useLoaded } from '../../shell/useLoaded'
import { getWritePromptList } from '../composer/promptsApi'
import { useTextNodesStore } from '../composer/stores'
import { ExamplesFailed } from './ExampleList'
import css from './examples.module.css'
import type { ChangeInput } from './SpecialPane'
import { toQuestion, toTemplateNodes } from './writingForm'

/** A form as the service sends it; only its first prompt counts. */
interface PromptTemplate extends WritingPrompt {
  hint?: string
  iconUrl?: string
  prompts?: { promptTemplate?: string; completionRule?: { key: string }[] }[]
}

interface WriteFormTemplatesProps {
  changeInput: ChangeInput
  /** With the form that is meant for the writing editor, or with nothing. */
  onVedrixChange: (form?: PromptTemplate) => void
}

/** Writing forms by sections; the tabs follow the scrolling. */
export function WriteFormTemplates({ changeInput, onVedrixChange }: WriteFormTemplatesProps) {
  // Only the first entry of the answer is used; its children are the sections.
  const { value: sections, isFailed, retry } = useLoaded(async () => (await getWritePromptList())?.[0]?.children ?? [])
  const [active, setActive] = useState(0)
  const [chosen, setChosen] = useState<WritingPrompt['id']>()
  const area = useRef<HTMLDivElement>(null)

  const choose = (form: PromptTemplate): void => {
    // A form without prompts still counts as chosen, with an empty template and no rules.
    const { promptTemplate = '', completionRule = [] } = form.prompts?.[0] ?? {}
    setChosen(form.id)
    // Called for every choice, with undefined for a form without the "vedrix" key, so that an
    // earlier form doesn't stay behind.
    onVedrixChange(completionRule.some(({ key }) => key === 'vedrix') ? form : undefined)
    useTextNodesStore.getState().setTextNodes(toTemplateNodes(promptTemplate))
    const { text, blank } = toQuestion(promptTemplate)
    // The range marks the first blank within this very text, so the two must be passed on
    // together.
    changeInput(text, blank)
  }
  const show = (index: number): void => {
    setActive(index)
    // The index of a tab is used as the index of a child, so the area may hold nothing but the
    // sections, in their order. The smooth scroll fires onScroll on its way, which sets the active
    // tab again.
    area.current?.children[index]?.scrollIntoView({ behavior: 'smooth', block: 'start' })
  }
  if (isFailed) return <ExamplesFailed onRetry={retry} />
  if (!sections) return <LoadingRows label="加载中..." />
  return (
    <>
      <Chips
        label="写作模板"
        scrolling
        options={sections.map(({ name = '' }, index) => ({ value: index, label: name }))}
        value={active}
        onChange={show}
      />
      <div ref={area} className={css.forms} onScroll={({ currentTarget }) => setActive(mostVisible(currentTarget))}>
        {sections.map(({ id, name, children = [] }) => (
          <section key={id} aria-label={name}>
            <h3>{name}</h3>
            <div className={css.grid}>
              {children.map((form: PromptTemplate) => (
                <Card key={form.id} className={css.form} selected={form.id === chosen} onPress={() => choose(form)}>
                  <Picture src={form.iconUrl} />
                  <strong>{form.name}</strong>
                  <small>{form.hint}</small>
                </Card>
              ))}
            </div>
          </section>
        ))}
      </div>
    </>
  )
}

/** The section of which most is seen; of equal ones the first. */
function mostVisible(area: HTMLElement): number {
  const { top, bottom } = area.getBoundingClientRect()
  const heights = [...area.children].map((section) => {
    const bounds = section.getBoundingClientRect()
    // A section out of view gives a negative height. In an area from 0 to 400, sections from -300
    // to 100 and from 100 to 600 give 100 and 300, so the second wins.
    return Math.min(bounds.bottom, bottom) - Math.max(bounds.top, top)
  })
  return heights.indexOf(Math.max(...heights))
}
