import { useStore } from 'zustand'
import { Spark } from '../shell/ui/marks/Spark'
import type { OutlineMaker } from './OutlineMaker'
import css from './PptOutlineBody.module.css'
import { PptOutlineEditor } from './PptOutlineEditor'
import { PptSettingsColumn } from './PptSettingsColumn'
import { slideTexts } from './texts'

/** The outline that is being written, then its editor beside what the deck is made with. */
export function PptOutlineBody({ maker }: { maker: OutlineMaker }) {
  const process = useStore(maker.state, (state) => state.process)
  const isGenerating = useStore(maker.state, (state) => state.isGenerating)
  if (process === 'outline')
    return (
      <p role="status" className={css.writing}>
        <Spark running size={20} />
        {slideTexts.genPptOutline}
      </p>
    )
  return (
    process === 'edit-outline' && (
      // what changes now wouldn't be in the deck
      <div className={css.body}>
        <div className={css.columns} inert={isGenerating}>
          <PptOutlineEditor maker={maker} />
          <PptSettingsColumn maker={maker} />
        </div>
      </div>
    )
  )
}
