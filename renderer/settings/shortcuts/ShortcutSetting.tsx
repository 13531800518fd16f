/*
 * Lists the shortcuts that the host reports, with a recording field for each. useShortCuts
 * supplies the map and saves changes; until the map is there, loading rows or a failure notice
 * with a retry take its place.
 */
import { useCallback, useRef } from 'react'
import type { ShortcutAction } from '../../../shared/channels/shortcuts'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { ShortcutInput } from './ShortcutInput'
import css from './ShortcutSetting.module.css'
import { useShortCuts } from './useShortCuts'

export function ShortcutSetting() {
  const rows = useRef<HTMLDivElement>(null)
  // Runs after a successful save. Blurring the focused field ends its recording. The callback must
  // stay the same between renders, because useShortCuts subscribes to the host anew whenever it
  // changes.
  const leaveFields = useCallback(() => rows.current?.querySelector<HTMLElement>('input:focus')?.blur(), [])
  const { shortcuts, isFailed, retry, save } = useShortCuts(leaveFields)

  if (isFailed) {
    return <StateNotice kind="failed" title="快捷键暂时无法读取。" action={{ label: '重试', onClick: retry }} />
  }
  if (!shortcuts) return <LoadingRows count={2} label="正在读取快捷键…" />
  const actions = Object.keys(shortcuts) as ShortcutAction[]
  return (
    <div ref={rows}>
      <RowGroup>
        {actions.map((action) => (
          <Row
            key={action}
            title={shortcuts[action].name}
            end={
              <div className={css.field}>
                <ShortcutInput
                  action={action}
                  userShortcuts={shortcuts}
                  onSave={(shortcut) => save(action, shortcut)}
                />
              </div>
            }
          />
        ))}
      </RowGroup>
      <p className={css.more}>更多快捷键开发中...</p>
    </div>
  )
}
