import type { OutlineMaker } from './OutlineMaker'
import { PptMainContentSettings } from './PptMainContentSettings'
import css from './PptSettingsColumn.module.css'
import { PptTextSettings } from './PptTextSettings'

/** What the deck is made with. */
export const PptSettingsColumn = ({ maker }: { maker: OutlineMaker }) => (
  <aside className={css.column}>
    <PptMainContentSettings maker={maker} />
    <PptTextSettings maker={maker} />
  </aside>
)
