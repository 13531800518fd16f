/*
 * Shows the skills and connectors that the service offers and hands the picked one to onUse. Both
 * kinds arrive in one request; the tab and the search then filter that list on the spot, without
 * asking the service again. The list is an array once it is loaded and a word while it loads or
 * after a failure, so the page checks for an array before it filters or calls anything empty.
 */
import { Button, Segmented } from 'antd'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { SelectionIcon } from '../../answers'
import { taskAssistant, type TaskCapability } from '../../../shared/service/taskAssistant'
import { call } from '../../shell/api/call'
import { Card } from '../../shell/ui/page/Card'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { takeEscape } from '../../shell/ui/floating/takeEscape'
import { PageHeader } from '../../shell/ui/page/PageHeader'
import { SearchField } from '../../shell/ui/page/SearchField'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useRetryOnline } from '../../shell/useRetryOnline'
import type { Capability, CatalogTab } from '../capability'
import css from './CapabilityList.module.css'

const tabs: { value: CatalogTab; label: string }[] = [
  { value: 'skill', label: '技能' },
  { value: 'mcp', label: '连接器' },
]

interface CapabilityListProps {
  /**
   * Read at mounting only: a later change of it doesn't switch the tab.
   */
  initialTab: CatalogTab
  onClose: () => void
  onUse: (capability: Capability) => void
}

export function CapabilityList({ initialTab, onClose, onUse }: CapabilityListProps) {
  const { list, retry } = useCapabilities()
  const [tab, setTab] = useState(initialTab)
  const [search, setSearch] = useState('')
  // Lets the search field pass the focus to the first button among the results; without results
  // nothing is focused.
  const results = useRef<HTMLUListElement>(null)
  // A search of blanks alone becomes empty, which every entry contains, so the whole tab is shown.
  const wanted = search.trim().toLowerCase()
  // The line break keeps a match from spanning both texts: with the title 'ab' and the description
  // 'cd', 'bc' finds nothing.
  const shown = Array.isArray(list)
    ? list.filter(
        ({ kind, title, description }) => kind === tab && `${title}\n${description}`.toLowerCase().includes(wanted),
      )
    : []

  const handleKeyDown = (event: KeyboardEvent): void => {
    if (takeEscape(event)) onClose()
  }
  return (
    <div className={css.page} onKeyDown={handleKeyDown}>
      <PageHeader title="技能与连接器">
        <Segmented aria-label="种类" options={tabs} value={tab} onChange={setTab} />
        <SearchField
          ref={takeFocus}
          className={css.search}
          label={tab === 'skill' ? '搜索技能' : '搜索连接器'}
          value={search}
          onChange={setSearch}
          onLeave={() => results.current?.querySelector('button')?.focus()}
        />
      </PageHeader>
      {list === 'loading' && <LoadingRows />}
      {list === 'failed' && (
        <StateNotice kind="failed" title="技能与连接器暂时无法加载" action={{ label: '重试', onClick: retry }} />
      )}
      {Array.isArray(list) && shown.length === 0 && (
        <StateNotice
          kind="empty"
          title={wanted ? '没有找到' : tab === 'skill' ? '还没有技能' : '还没有连接器'}
          advice={wanted ? '换一个说法试试' : undefined}
        />
      )}
      <ul ref={results} className={css.entries}>
        {shown.map((one) => (
          <li key={one.key}>
            <Entry capability={one} onUse={onUse} />
          </li>
        ))}
      </ul>
    </div>
  )
}

/**
 * Stands outside the component to keep its identity: React calls a new ref callback after each
 * render, which would pull the focus back into the field.
 */
const takeFocus = (field: HTMLInputElement | null): void => field?.focus()

function Entry({ capability, onUse }: { capability: TaskCapability; onUse: (capability: Capability) => void }) {
  const { kind, key, title, description, icon } = capability
  return (
    <Card className={css.entry}>
      <SelectionIcon icon={icon} type={kind} size={32} />
      <span>
        <strong>{title}</strong>
        <small>{description}</small>
      </span>
      <Button aria-label={`使用${title}`} onClick={() => onUse({ kind, key, title, icon })}>
        使用
      </Button>
    </Card>
  )
}

/**
 * Loads the list once for each attempt; raising the attempt is what makes the effect run again.
 */
function useCapabilities() {
  const [attempt, setAttempt] = useState(0)
  const [list, setList] = useState<TaskCapability[] | 'loading' | 'failed'>('loading')
  useEffect(() => {
    const leaving = new AbortController()
    const { signal } = leaving
    // An aborted request may still settle, so both outcomes check the signal; otherwise leaving an
    // attempt could write 'failed' over the state of the next one. An answer without a list counts
    // as an empty one.
    call(taskAssistant.capabilities, { signal }).then(
      (loaded) => !signal.aborted && setList(loaded ?? []),
      () => !signal.aborted && setList('failed'),
    )
    return () => leaving.abort()
  }, [attempt])
  const retry = (): void => {
    // Replaces the failure with loading rows at once, before the effect starts the request.
    setList('loading')
    setAttempt(attempt + 1)
  }
  // Armed only after a failure, so a loaded list isn't fetched again.
  useRetryOnline(list === 'failed', retry)
  return { list, retry }
}
