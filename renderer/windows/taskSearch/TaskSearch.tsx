/*
 * Shows the search field, a message while there are no rows, a refusal and the results. State and
 * requests live in `useTaskSearch`; this component turns keys and pointer into calls to it. Keys
 * are heard on the whole window, and the arrows bring the focus back to the field, while
 * `aria-activedescendant` names the chosen row.
 */
import { Button } from 'antd'
import { useCallback, useEffect, useEffectEvent, useRef } from 'react'
import { ask } from '../../shell/host'
import { Icon } from '../../shell/ui/marks/Icon'
import { LIST_ID, ResultList, resultId } from './ResultList'
import css from './TaskSearch.module.css'
import { useTaskSearch } from './useTaskSearch'

const close = (): void => void ask('task-search:close').catch((error: unknown) => console.warn(error))

/** Finds a conversation by a piece of its title, without the mouse. */
export default function TaskSearch() {
  const input = useRef<HTMLInputElement>(null)
  // Must stay the same function: it is a dependency of the effect in `useTaskSearch` that loads
  // the list, and a new one at each render would load it again.
  const takeKeyboard = useCallback((): void => input.current?.focus(), [])
  const { query, search, results, active, setActive, loading, opening, error, refusal, reload, open } =
    useTaskSearch(takeKeyboard)
  // While an error shows, the keys have nothing to move through, even if rows were pushed since.
  const count = error ? 0 : results.length

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    // While an input method composes, as for Chinese text, its Enter, arrows and Escape are not
    // meant for this window.
    if (event.isComposing) return
    if (event.key === 'Escape') return close()
    if (count === 0 || opening) return
    // Up adds `count - 1` so that the sum never falls below 0: of 5 rows, 3 goes to (3 + 4) % 5 =
    // 2, and 0 goes to 4. Other keys give undefined.
    const step = { ArrowDown: 1, ArrowUp: count - 1 }[event.key]
    if (step !== undefined) {
      event.preventDefault()
      setActive((active + step) % count)
      takeKeyboard()
    }
    // Enter on a focused button already clicks it, so only the field's Enter opens here. The first
    // row steps in when a pushed, shorter list has left `active` beyond its end.
    if (event.key === 'Enter' && event.target === input.current) void open(results[active] ?? results[0])
  })
  // Subscribes once; the effect event still sees the state of the latest render.
  useEffect(() => {
    const listener = (event: KeyboardEvent): void => handleKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])

  return (
    <main className={css.window}>
      <h1 className="visually-hidden">搜索历史对话</h1>
      <div className={css.titleBar} aria-label="搜索窗口标题栏" role="group" />
      <label className={css.search}>
        <Icon name="search" />
        <input
          ref={input}
          type="search"
          role="combobox"
          aria-label="搜索历史对话"
          aria-expanded={count > 0}
          aria-controls={LIST_ID}
          aria-activedescendant={count > 0 ? resultId(active) : undefined}
          placeholder="搜索历史对话"
          autoComplete="off"
          // oxlint-disable-next-line jsx-a11y/no-autofocus
          autoFocus
          value={query}
          onChange={({ target }) => search(target.value)}
        />
      </label>
      {count === 0 && (
        <div className={css.state} role="status">
          {error ? (
            <>
              <p>{error}</p>
              <Button onClick={reload}>重新加载</Button>
            </>
          ) : loading ? (
            <p>正在加载历史对话…</p>
          ) : (
            <>
              <Icon name="search" size={40} />
              <p>{query.trim() ? '没有找到相关对话' : '输入关键字进行检索'}</p>
            </>
          )}
        </div>
      )}
      {refusal && (
        <p className={css.refusal} role="alert">
          {refusal}
        </p>
      )}
      <ResultList
        results={error ? [] : results}
        active={active}
        opening={opening}
        onPoint={setActive}
        onOpen={(row) => void open(row)}
      />
      <footer className={css.hints}>
        <span>↑ ↓ 上下切换</span>
        <span>↵ 打开</span>
        <span>Esc 关闭窗口</span>
      </footer>
    </main>
  )
}
