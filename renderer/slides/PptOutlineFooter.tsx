/*
 * Offers saving the outline as a draft and making the deck, both done by the maker. Whether the
 * deck is being made comes from the maker's state; whether a draft is being saved is known only
 * here.
 */
import { Button } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import css from './footer.module.css'
import { GenerationQuestion } from './GenerationQuestion'
import type { OutlineMaker } from './OutlineMaker'
import { slideTexts } from './texts'

export function PptOutlineFooter({ maker }: { maker: OutlineMaker }) {
  const isGenerating = useStore(maker.state, (state) => state.isGenerating)
  const [isSaving, setSaving] = useState(false)
  const save = async (): Promise<void> => {
    setSaving(true)
    // Failures of storing are caught and told inside maker.save, so the next line still ends the
    // loading state.
    await maker.save()
    setSaving(false)
  }
  return (
    <footer className={css.footer}>
      <GenerationQuestion maker={maker} />
      <Button loading={isSaving} onClick={() => void save()}>
        {slideTexts.saveDraft}
      </Button>
      <Button type="primary" loading={isGenerating} onClick={() => void maker.generate()}>
        {isGenerating ? '生成中...' : slideTexts.genPPT}
      </Button>
    </footer>
  )
}
