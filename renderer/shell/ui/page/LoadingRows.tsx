import css from './LoadingRows.module.css'

const WIDTHS = [62, 84, 48, 71, 55]

/** Grey bars in the shape of the rows that come. What is there within a moment shows none. */
export const LoadingRows = ({ count = 5, label = '正在加载' }: { count?: number; label?: string }) => (
  <div className={css.rows} role="status" aria-label={label}>
    {Array.from({ length: count }, (_, index) => (
      <i key={index} style={{ width: `${WIDTHS[index % WIDTHS.length]}%` }} />
    ))}
  </div>
)
