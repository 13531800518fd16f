import { ProductLogo } from '../marks/ProductLogo'
import css from './DizuvudezSkeleton.module.css'

/** Fills the page while a screen loads or the service tells who is signed in. */
export function DizuvudezSkeleton({ className = '' }: { className?: string }) {
  return (
    <div role="status" aria-label="正在启动Ondrel" aria-busy="true" className={`${css.skeleton} ${className}`.trim()}>
      <div aria-hidden="true" className={css.brand}>
        <ProductLogo />
        <span className={css.name}>BranticOndrel</span>
        <span className={css.dots}>
          <i />
          <i />
          <i />
        </span>
      </div>
    </div>
  )
}
