import css from './DocumentLink.module.css'

/** A document of the service, which opens beside the page. */
export function DocumentLink({ href, children }: { href: string; children: string }) {
  return (
    <a className={css.document} href={href} target="_blank" rel="noreferrer">
      {children}
    </a>
  )
}
