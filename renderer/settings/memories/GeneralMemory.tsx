/*
 * Shows the general memories and lets the user add, edit and delete them. Every write goes through
 * change, which runs the call and a reload as one queued unit, then closes the editor or does
 * whatever else is due, and reports the outcome. useEdited holds which row is being written, while
 * ticked holds the ids marked for deletion. What the list shows comes from the service after each
 * write, not from a local patch.
 */
import { Button, Checkbox } from 'antd'
import { useLayoutEffect, useState } from 'react'
import type { MemoryRecord } from '../../../shared/service/memories'
import { popups } from '../../shell/popups'
import { isSignedIn } from '../../shell/state/signedIn'
import { tellFailure } from '../../shell/tellFailure'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { getQueryString, isoTimeFormate, resetBySearch } from '../../shell/utilities'
import { inTurn } from '../inTurn'
import { useReloaded } from '../useReloaded'
import { askToDelete } from './askToDelete'
import { EditInput } from './EditInput'
import css from './memories.module.css'
import {
  batchDeleteCommonMemory,
  deleteSavedMemory,
  editSavedMemory,
  getGeneralMemoryList,
  newSavedMemory,
} from './memoriesApi'
import { SourceButton } from './SourceButton'
import { NEW, useEdited } from './useEdited'

/** In characters, as the service counts them. */
const CAPACITY = 4000

/**
 * Signed out, this gives undefined instead of a request: the list is then empty and the character
 * count isn't shown.
 */
const readMemories = async () => ((await isSignedIn()) ? getGeneralMemoryList() : undefined)

const idOf = ({ memId }: MemoryRecord): string => memId

export function GeneralMemory() {
  const { data, isFailed, isLoading, reload, retry } = useReloaded(readMemories)
  const { isAdding, isEdited, withEdited, open, finish, setChanged } = useEdited(idOf)
  // May hold ids that have since left the list, so use chosen wherever the selection matters.
  const [ticked, setTicked] = useState<readonly string[]>([])
  const [next] = useState(inTurn)
  const list = withEdited(data?.memoryList ?? [])
  // The service's own total, not a sum over the rows. At 4000 or more a notice asks for clearing
  // up; adding isn't blocked here.
  const total = data?.totalDataLen ?? 0
  // Rebuilt from the current list on each render. With a, b and c ticked, b already deleted and c
  // open in the editor, chosen is just a. The checkboxes build the next ticked from chosen, so the
  // next tick also drops such leftovers for good.
  const chosen = list
    .filter((memory) => ticked.includes(memory.memId) && !isEdited(memory)) // what is being written isn't deleted
    .map(idOf)
  useNamedMemory(list)

  /** A failure leaves what was typed where it is. */
  const change = async (work: () => Promise<unknown>, onDone: () => void, done: string, failed: string) => {
    try {
      // The reload belongs inside the queued work: a second change then starts after the list
      // reflects the first. If work is rejected, the reload and onDone are both skipped, so an
      // open editor keeps its text.
      await next(async () => {
        await work()
        await reload()
      })
      // Runs after the reload, so the editor gives way to a row that already carries the new text.
      onDone()
      void popups.message.success(done)
    } catch (error) {
      tellFailure(error, failed)
    }
  }
  const add = async (text: string): Promise<void> => {
    // Returns without calling finish, so the editor stays open for the user to write something.
    if (!text.trim()) return void popups.message.info('记忆不能为空')
    await change(
      () => newSavedMemory({ data: text, label: 'add' }),
      () => finish(NEW),
      '添加成功',
      '添加失败',
    )
  }
  const edit = (memory: MemoryRecord, text: string): Promise<void> =>
    change(
      () => editSavedMemory(memory.memId, { data: text, label: 'updated' }),
      () => finish(memory),
      '修改成功',
      '修改失败',
    )
  // Nothing is sent until the user confirms; the deletion itself then takes its turn in the same
  // queue as the other writes.
  const remove = (memId: string): void =>
    askToDelete('确认删除记忆？', () =>
      change(
        () => deleteSavedMemory(memId),
        () => {},
        '删除成功',
        '删除失败',
      ),
    )
  // The ids are the ones chosen when the button was pressed, since this closure belongs to that
  // render.
  const removeChosen = (): void =>
    askToDelete('确认删除已选择的记忆？', async () => {
      await change(
        () => batchDeleteCommonMemory(chosen),
        () => {},
        '删除成功',
        '删除失败',
      )
      // change deals with a failure itself and doesn't pass it on, so the ticks are cleared after
      // either outcome.
      setTicked([])
    })

  return (
    <>
      <div className={css.bar}>
        <span>
          {data && `${total}/${CAPACITY} 字`}
          {total >= CAPACITY && <strong>容量已满，请清理</strong>}
        </span>
        {chosen.length > 0 ? (
          <>
            <Button disabled={isAdding} icon={<Icon name="trash" size={16} />} onClick={removeChosen}>
              删除已选
            </Button>
            <Button disabled={isAdding} onClick={() => setTicked([])}>
              取消
            </Button>
          </>
        ) : (
          <Button disabled={isAdding} icon={<Icon name="plus" size={16} />} onClick={() => open(NEW)}>
            新增记忆
          </Button>
        )}
      </div>
      {(isAdding || list.length > 0) && (
        <RowGroup label="通用记忆">
          {isAdding && <EditInput ticked onConfirm={add} onClose={() => open()} onChanged={setChanged} />}
          {list.map((memory) =>
            isEdited(memory) ? (
              <EditInput
                key={memory.memId}
                ticked
                defaultValue={memory.data}
                onConfirm={(text) => edit(memory, text)}
                onClose={() => open()}
                onChanged={setChanged}
              />
            ) : (
              <Row
                key={memory.memId}
                icon={
                  <Checkbox
                    aria-label={`选择：${memory.data}`}
                    checked={ticked.includes(memory.memId)}
                    onChange={({ target }) =>
                      setTicked(target.checked ? [...chosen, memory.memId] : chosen.filter((id) => id !== memory.memId))
                    }
                  />
                }
                title={<span id={memory.memId}>{memory.data}</span>}
                note={originOf(memory)}
                actions={
                  <>
                    {memory.from === 'llm' && memory.reqId && <SourceButton reqId={memory.reqId} />}
                    <IconButton icon="edit" label="编辑" onClick={() => open(memory)} />
                    <IconButton icon="trash" label="删除" onClick={() => remove(memory.memId)} />
                  </>
                }
              />
            ),
          )}
        </RowGroup>
      )}
      {list.length === 0 && !isAdding && isLoading && <LoadingRows label="加载中..." />}
      {list.length === 0 && !isAdding && !isLoading && isFailed && (
        <StateNotice kind="failed" title="获取记忆列表失败" action={{ label: '重试', onClick: retry }} />
      )}
      {list.length === 0 && !isAdding && !isLoading && !isFailed && (
        <StateNotice kind="empty" title="暂无记忆" advice="对话中提到的偏好会记在这里，也可以自己写下来。" />
      )}
    </>
  )
}

/**
 * updateTime counts seconds and JavaScript dates count milliseconds, hence the factor: 1700000000
 * becomes 1700000000000. A missing or zero time leaves just the writer, and anything but 'user' is
 * shown as the system.
 */
const originOf = ({ updateTime, from }: MemoryRecord): string =>
  `${updateTime ? isoTimeFormate(updateTime * 1000) : ''}\u00A0${from === 'user' ? '用户' : '系统'}更新`

/** Brings the memory into view that the page's address names, once. */
function useNamedMemory(list: readonly MemoryRecord[]): void {
  // Has no dependency list on purpose of timing: the rows come after the first render, so each
  // render looks again. While the list is empty the address is left alone, otherwise the id would
  // be used up before its row exists. By the time a layout effect runs the rows are in the
  // document, and an id without a row does nothing.
  useLayoutEffect(() => {
    if (list.length === 0 || !getQueryString('memId')) return
    const memId = resetBySearch('memId')
    if (memId) document.getElementById(memId)?.scrollIntoView({ behavior: 'smooth', block: 'center' })
  })
}
