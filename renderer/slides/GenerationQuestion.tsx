import css from './footer.module.css'
import type { OutlineMaker } from './OutlineMaker'
import { PptGenerationFeedback } from './PptGenerationFeedback'
import { slideTexts } from './texts'

/** In the footer of an outline. */
export const GenerationQuestion = ({ maker }: { maker: OutlineMaker }) => (
  <span className={css.question}>
    {slideTexts.aipptFeedback}
    <PptGenerationFeedback
      from="WORD_OPTIONS"
      getParams={() => ({ supplyId: String(maker.state.getState().deck?.outlineId ?? -1) })}
      showLine={false}
    />
  </span>
)
