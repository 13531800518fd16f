import css from './turn.module.css'

/** What was said above it doesn't count for the answers below. */
export const TopicDivider = () => (
  <div role="separator" aria-label="全新的开始" className={css.divider}>
    全新的开始
  </div>
)
