import css from './Spark.module.css'

/** The assistant's mark where it is at work; the only thing on a page that moves by itself. */
export const Spark = ({ running = false, size = 14 }: { running?: boolean; size?: number }) => (
  <svg className={running ? css.running : css.spark} width={size} height={size} viewBox="0 0 20 20" aria-hidden="true">
    <path d="M10 0c.9 6.8 3.2 9.1 10 10-6.8.9-9.1 3.2-10 10-.9-6.8-3.2-9.1-10-10 6.800-.9 9.1-3.2 10-10Z" />
  </svg>
)
