/*
 * Lists the sources of an answer as links that open in a new tab, and draws nothing when none has
 * a web address.
 */
import type { ReferenceFile } from '../../../../shared/service/editor'
import css from './MessageList.module.css'

/** The files that an answer relies on. */
export function ReferenceFileList({ files }: { files: readonly ReferenceFile[] }) {
  // Addresses of another scheme are dropped before the count: three files, one of them with a
  // file: address, give 2 in the heading.
  const known = files.filter(({ url }) => /^https?:/i.test(url))
  if (known.length === 0) return null
  return (
    <section className={css.references}>
      <h4>参考资料 ({known.length})</h4>
      <ul>
        {known.map(({ title, url, source }) => (
          <li key={url}>
            <a href={url} target="_blank" rel="noopener noreferrer" title={title}>
              {title || url}
            </a>
            {source && <small>来源: {source}</small>}
          </li>
        ))}
      </ul>
    </section>
  )
}
