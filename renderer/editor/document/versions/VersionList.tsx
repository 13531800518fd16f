/*
 * Lists the versions under their days, each day a button that folds its items. It keeps no state
 * of its own: the selection and the toggled days come in as props, and presses go back through
 * `onSelect` and `onToggle`.
 */
import { Icon } from '../../../shell/ui/marks/Icon'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import type { VersionItem } from '../../records'
import type { HistoryState } from './VersionHistory'
import { formatVersionTime, groupVersionsByDay } from './versionLabels'
import css from './versions.module.css'

export interface VersionListProps {
  versions: readonly VersionItem[]
  /** Without versions, it tells why. */
  phase: HistoryState['phase']
  /**
   * Compared by identity, so it has to be one of the objects in `versions` to be marked as
   * current.
   */
  selected?: VersionItem
  onSelect: (item: VersionItem) => void
  /** Labels of the days that the user has folded or unfolded; at first only the newest is unfolded. */
  toggledDays: ReadonlySet<string>
  onToggle: (days: ReadonlySet<string>) => void
}

export function VersionList({ versions, phase, selected, onSelect, toggledDays, onToggle }: VersionListProps) {
  const groups = [...groupVersionsByDay(versions)]
  return (
    <aside className={css.list} aria-label="历史记录">
      <h2>
        <Icon name="history" size={16} />
        历史记录
      </h2>
      {versions.length === 0 && phase === 'loading' && <LoadingRows label="加载中..." />}
      {versions.length === 0 && phase === 'shown' && <p>暂无历史版本</p>}
      {groups.map(([day, items], index) => {
        const isToggled = toggledDays.has(day)
        // A toggle turns the default around. The first day is open untoggled (false !== true) and
        // closed once toggled (true !== true); for a later day, untoggled is closed (false !==
        // false) and toggled is open.
        const isOpen = isToggled !== (index === 0)
        // The set belongs to the parent's state and is never changed in place; a press hands over
        // a new one, without this day if it was toggled and with it if not.
        const others = [...toggledDays].filter((one) => one !== day)
        return (
          <section key={day}>
            <button
              type="button"
              className={css.day}
              aria-expanded={isOpen}
              onClick={() => onToggle(new Set(isToggled ? others : [...others, day]))}
            >
              {day}
              <small>{items.length}</small>
              <Icon name="chevron" size={14} />
            </button>
            {isOpen && (
              <ul>
                {items.map((item) => (
                  <li key={item.version}>
                    <button type="button" aria-current={item === selected} onClick={() => onSelect(item)}>
                      <i data-current={item.isCurrent} title={item.isCurrent ? '当前版本' : undefined} />
                      {formatVersionTime(item.uploadTime)}
                      {item.version === 1 && <small>创建文档</small>}
                    </button>
                  </li>
                ))}
              </ul>
            )}
          </section>
        )
      })}
    </aside>
  )
}
