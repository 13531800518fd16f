/*
 * Loads the task memories and renders one list for each tree, choosing the component by
 * `taskType`. The lists don't reload by themselves: they hand their work to `change`, which queues
 * it, runs it and then reloads the trees for all of them. Loading, failure and emptiness replace
 * the page only while there are no trees to show.
 */
import { useState } from 'react'
import { hasOpened } from '../../shell/hasOpened'
import { ask } from '../../shell/host'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { inTurn } from '../inTurn'
import { leaveSettings } from '../leaveSettings'
import { useReloaded } from '../useReloaded'
import { IntentMemoryList } from './IntentMemoryList'
import { getTaskMemoryList } from './memoriesApi'
import { TaskMemoryList } from './TaskMemoryList'

/** The assistant's persona has a flat list, every other kind of task one for each intent. */
const PERSONA = 'quenby'

/**
 * Stands outside the component, so `useReloaded` gets the same function on each render. It also
 * calls the list without a signal.
 */
const readTrees = () => getTaskMemoryList()

/**
 * The settings are left only when `hasOpened` answers true. Otherwise the user stays on this page.
 */
async function openWriting(): Promise<void> {
  const request = { buttonsName: 'general_write', text: '写作润色', force: true }
  if (await hasOpened(ask('navigate:local', 'desk', request), '暂时无法打开写作润色，请重试')) leaveSettings()
}

export function TaskMemory() {
  const { data, isFailed, isLoading, reload, retry } = useReloaded(readTrees)
  // `inTurn` is handed over as an initializer, so the queue is made once and kept. A new one for
  // each render would let two changes overlap.
  const [next] = useState(inTurn)
  const trees = data?.memoryTree ?? []

  /** One change at a time, and the next only when the lists are there again. */
  const change = (work: () => Promise<unknown>): Promise<void> =>
    next(async () => {
      try {
        await work()
      } finally {
        // Reloads after a failed change as well, since the lists may be out of date then. The
        // error of `work` still reaches the caller once the reload has ended without one of its
        // own.
        await reload()
      }
    })

  // With trees at hand a reload passes unseen, and the lists stay mounted with the edits that are
  // open in them.
  if (trees.length === 0 && isLoading) return <LoadingRows label="加载中..." />
  if (trees.length === 0 && isFailed) {
    return <StateNotice kind="failed" title="获取记忆列表失败" action={{ label: '重试', onClick: retry }} />
  }
  if (trees.length === 0) {
    return (
      <StateNotice
        kind="empty"
        title="去创建记忆"
        advice="前往写作润色，选择任意体裁进行创作"
        action={{ label: '写作润色', onClick: () => void openWriting() }}
      />
    )
  }
  return trees.map((tree) => {
    const List = tree.taskType === PERSONA ? TaskMemoryList : IntentMemoryList
    return <List key={tree.taskDisplayName} memoryTree={tree} change={change} />
  })
}
