/*
 * Shows the source and target language with a button to swap them. It keeps no state: the pair
 * comes from the form around it, which also decides what a change or a swap makes of it.
 */
import { Select } from 'antd'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from '../dialogs.module.css'
import type { LanguagePair } from './languages'

interface LanguageChoiceProps {
  languages: readonly { value: string; label: string }[]
  pair: LanguagePair
  /** Of a source that isn't chosen. */
  placeholder: string
  canClear?: boolean
  /**
   * Carries only the side that changed, for the caller to merge. A cleared field comes as a key
   * with undefined, which overwrites the old value when spread.
   */
  onChange: (change: LanguagePair) => void
  onSwap: () => void
}

/** From which language into which. */
export function LanguageChoice({ languages, pair, placeholder, canClear, onChange, onSwap }: LanguageChoiceProps) {
  // The list is copied because it is readonly here and Select wants an array of its own.
  const common = { style: { width: 120 }, options: [...languages], allowClear: canClear }
  return (
    <div className={css.row}>
      语言方向：
      <Select
        {...common}
        aria-label="源语种"
        placeholder={placeholder}
        value={pair.current}
        onChange={(current?: string) => onChange({ current })}
      />
      <IconButton icon="swap" label="交换语言" disabled={!pair.current && !pair.target} onClick={onSwap} />
      <Select
        {...common}
        aria-label="目标语种"
        placeholder="请选择"
        value={pair.target}
        onChange={(target?: string) => onChange({ target })}
      />
    </div>
  )
}
