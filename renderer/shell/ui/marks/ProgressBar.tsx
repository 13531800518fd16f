/*
 * Draws a bar filled to a share of its width and tells assistive technology the same share as a
 * whole percentage.
 */
import styles from './ProgressBar.module.css'

interface Props {
  /** 0 to 1. */
  progress: number
  /** Of what. */
  label?: string
  className?: string
}

export function ProgressBar({ progress, label, className = '' }: Props) {
  // 1.4 becomes 1 and -0.2 becomes 0. NaN, as from 0 / 0, passes both limits, and `|| 0` makes it
  // 0.
  const share = Math.min(1, Math.max(0, progress)) || 0
  return (
    <div
      className={`${styles.bar} ${className}`}
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(share * 100)}
    >
      <div className={share >= 0.99 ? styles.finished : styles.fill} style={{ width: `${share * 100}%` }} />
    </div>
  )
}
