/*
 * Draws the buttons for two steps of making a deck, as told by the maker's store: "next" while a
 * template is selected, "back" and "generate" while the outline is edited. At any other step it
 * draws nothing.
 */
import { Button } from 'antd'
import { useStore } from 'zustand'
import { GenerationQuestion } from './GenerationQuestion'
import css from './footer.module.css'
import type { OutlineMaker } from './OutlineMaker'
import { slideTexts } from './texts'

interface PptTemplateFooterProps {
  maker: OutlineMaker
  /** The deck is open. */
  onDone: () => void
}

export function PptTemplateFooter({ maker, onDone }: PptTemplateFooterProps) {
  // Each selector picks a single value, so other changes in the store, such as edits of the
  // outline, don't render the footer again.
  const process = useStore(maker.state, (state) => state.process)
  const isGenerating = useStore(maker.state, (state) => state.isGenerating)
  if (process === 'select-template')
    return (
      <div className={css.footer}>
        <Button type="primary" onClick={() => void maker.goOn()}>
          下一步
        </Button>
      </div>
    )
  if (process !== 'edit-outline') return null
  // onDone waits for the result of generate and is skipped when that is false, so the caller isn't
  // told of an open deck that doesn't exist.
  const generate = async (): Promise<void> => {
    if (await maker.generate()) onDone()
  }
  return (
    <div className={css.footer}>
      <GenerationQuestion maker={maker} />
      <Button disabled={isGenerating} onClick={() => maker.goBack()}>
        上一步
      </Button>
      <Button type="primary" loading={isGenerating} onClick={() => void generate()}>
        {isGenerating ? '生成中...' : slideTexts.genPPT}
      </Button>
    </div>
  )
}
