/*
 * Lets the user set the text length, tone, audience and speaker notes of a deck. The shown values
 * come from the maker's store and each change goes back through maker.change, so nothing is copied
 * into local state that could drift from the deck.
 */
import { Segmented, Select } from 'antd'
import { useId } from 'react'
import { useStore } from 'zustand'
import type { AiRemark, DeckSettings } from './generationParams'
import { noteOptionsFor, type Option, PPT_AUDIENCE_OPTIONS, PPT_TONE_OPTIONS, PPT_WORDS_OPTIONS } from './options'
import type { OutlineMaker } from './OutlineMaker'
import css from './PptSettingsColumn.module.css'
import { slideTexts as texts } from './texts'

/**
 * Built once, as the options don't depend on the deck. The delay is in seconds, so the tooltip
 * waits half a second.
 */
const words = PPT_WORDS_OPTIONS.map(({ value, label, description }) => ({
  value,
  label,
  tooltip: { title: description, mouseEnterDelay: 0.5 },
}))

export function PptTextSettings({ maker }: { maker: OutlineMaker }) {
  const deck = useStore(maker.state, (state) => state.deck)
  // Without a deck there is nothing to read or change, so the section stays away until the store
  // has one.
  if (!deck) return null
  const { textConfig, aiRemark, askParamsCopy } = deck
  // Merges one field into the text settings as they are when the change is applied, not as they
  // were rendered. With length "short" and tone "幽默", set({ wordsNumber: 'long' }) gives "long"
  // and keeps "幽默"; without the spread of now.textConfig the tone and audience would be lost.
  const set = (change: Partial<DeckSettings['textConfig']>): void =>
    maker.change((now) => ({ textConfig: { ...now.textConfig, ...change } }))
  return (
    <section className={css.group}>
      <h2>{texts.aipptTextSettings}</h2>
      <Segmented
        block
        aria-label={texts.textLength}
        options={words}
        value={textConfig.wordsNumber}
        onChange={(wordsNumber) => set({ wordsNumber })}
      />
      <Choice
        label={texts.aipptTone}
        options={PPT_TONE_OPTIONS}
        value={textConfig.tone}
        onChange={(tone) => set({ tone })}
      />
      <Choice
        label={texts.aipptAudience}
        options={PPT_AUDIENCE_OPTIONS}
        value={textConfig.audience}
        onChange={(audience) => set({ audience })}
      />
      <Choice
        label={texts.aipptKeynote}
        options={noteOptionsFor(askParamsCopy.taskType)}
        value={aiRemark}
        onChange={(value) => maker.change(() => ({ aiRemark: value as AiRemark }))}
      />
    </section>
  )
}

interface ChoiceProps {
  label: string
  options: Option[]
  /** What isn't among the options is shown as it is. */
  value: string
  onChange: (value: string) => void
}

/**
 * A labelled select. useId gives each instance its own id, so the label finds its select though
 * several stand on one page. An empty value is passed as undefined because antd shows the
 * placeholder only when no value is set.
 */
function Choice({ label, options, value, onChange }: ChoiceProps) {
  const id = useId()
  return (
    <div className={css.choice}>
      <label htmlFor={id}>{label}</label>
      <Select
        id={id}
        placeholder={texts.plsSelect}
        options={options.map((option) => ({ ...option, title: option.description }))}
        value={value || undefined}
        onChange={onChange}
      />
    </div>
  )
}
