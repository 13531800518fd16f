/*
 * Shows the memories of one task type, with chips to move between its intents, and sends
 * additions, edits and deletions down one path. A wish of type SceneChange goes to apply, which
 * lets the owner's change run changeIntent and then closes the editor and reports the result. The
 * selection and the editor both refer to the shown intent, so moving to another one goes through
 * useEdited first and clears the ticks.
 */
import { Button, Checkbox } from 'antd'
import { useState } from 'react'
import type { SceneMemoryEntry } from '../../../shared/service/memories'
import { failureText } from '../../shell/api'
import { popups } from '../../shell/popups'
import { Chips } from '../../shell/ui/page/Chips'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { askToDelete } from './askToDelete'
import { changeIntent } from './changeIntent'
import { EditInput } from './EditInput'
import css from './memories.module.css'
import { MemorySection } from './MemorySection'
import { type Intent, intentsOf, type SceneChange, shownIntent, writerOf } from './sceneRules'
import type { TaskListProps } from './TaskMemoryList'
import { NEW, useEdited } from './useEdited'

const WORD_LIMIT = 300
/**
 * The service's bare error text for being unwell; apply replaces it with a friendlier request to
 * try again.
 */
const BUSY_SERVICE = '系统异常'

/**
 * The text is part of the identity, so key "k" with value "tea" gives "k:tea". After an edit the
 * entry has a new id, and a tick on the old one no longer matches anything.
 */
const idOf = ({ key, value }: SceneMemoryEntry): string => `${key}:${value}`

/** The memories of a kind of task, an intent at a time. */
export function IntentMemoryList({ memoryTree, change }: TaskListProps) {
  const [chosen, setChosen] = useState<Intent>()
  const { isAdding, isWriting, isEdited, withEdited, open, finish, setChanged } = useEdited(idOf)
  const [ticked, setTicked] = useState<readonly string[]>([])
  const intents = intentsOf(memoryTree)
  // Worked out anew from the current tree on each render; chosen is merely the user's last pick
  // and may be undefined.
  const shown = shownIntent(intents, chosen, isWriting)
  // Must stay below the hooks, which React needs to be called in the same order on each render.
  if (!shown) return null
  const entries = withEdited(shown.entries)
  // what is being written isn't deleted
  const selected = entries.filter((entry) => ticked.includes(idOf(entry)) && !isEdited(entry))

  const choose = (id: string): void => {
    // The move is handed to open as a callback instead of being done right here, so that it
    // depends on the current editor being given up. The ticks go with it, as they belong to the
    // intent being left.
    open(undefined, () => {
      setChosen(intents.find((intent) => intent.id === id))
      setTicked([])
    })
  }
  // Pins the intent on display as the chosen one when writing starts, even if the user never
  // pressed a chip.
  const write = (entry: SceneMemoryEntry | typeof NEW): void => open(entry, () => setChosen(shown))
  const apply = async (wish: SceneChange): Promise<void> => {
    try {
      let done = ''
      await change(async () => {
        // changeIntent answers with the message for the user. It is carried out through done,
        // because change takes the work as a callback.
        done = await changeIntent(memoryTree.taskType, shown, wish)
      })
      // Reached only after success, so a failed addition or edit leaves the editor and its text in
      // place. A deletion has no editor to close.
      if (wish.kind === 'add') finish(NEW)
      if (wish.kind === 'edit') finish(wish.entry)
      void popups.message.success(done)
    } catch (error) {
      const text = failureText(error, '网络开了个小差，请稍后再试~')
      // An empty text from failureText means there is nothing to tell, and no message appears.
      if (text) void popups.message.error(text === BUSY_SERVICE ? '网络开了个小差，请稍后再试~' : text)
    }
  }
  const add = async (value: string): Promise<void> => {
    // Text of blanks alone is turned down before any request, and the editor stays open.
    if (value.trim()) await apply({ kind: 'add', value })
    else void popups.message.info('记忆不能为空')
  }
  // Serves the button on a single row and the one for the ticked entries; the parameter hides the
  // outer entries, so just what was passed is deleted.
  const remove = (entries: readonly SceneMemoryEntry[]): void =>
    askToDelete('确认删除记忆？', () => apply({ kind: 'delete', entries }))

  return (
    <MemorySection title={`${memoryTree.taskDisplayName} ${intents.length}`}>
      <div className={css.bar}>
        <Chips
          label={memoryTree.taskDisplayName}
          options={intents.map(({ id, name }) => ({ value: id, label: name }))}
          value={shown.id}
          onChange={choose}
        />
        {selected.length > 0 ? (
          <>
            <Button icon={<Icon name="trash" size={16} />} onClick={() => remove(selected)}>
              删除已选
            </Button>
            <Button onClick={() => setTicked([])}>取消</Button>
          </>
        ) : (
          <Button disabled={isAdding || !shown.memId} icon={<Icon name="plus" size={16} />} onClick={() => write(NEW)}>
            新增记忆
          </Button>
        )}
      </div>
      <RowGroup label={shown.name}>
        {isAdding && (
          <EditInput ticked wordLimit={WORD_LIMIT} onConfirm={add} onClose={() => open()} onChanged={setChanged} />
        )}
        {entries.map((entry) =>
          isEdited(entry) ? (
            <EditInput
              key={idOf(entry)}
              ticked
              defaultValue={entry.value}
              wordLimit={WORD_LIMIT}
              onConfirm={(value) => apply({ kind: 'edit', entry, value })}
              onClose={() => open()}
              onChanged={setChanged}
            />
          ) : (
            <Row
              key={idOf(entry)}
              icon={
                <Checkbox
                  aria-label={`选择：${entry.value}`}
                  checked={ticked.includes(idOf(entry))}
                  onChange={({ target }) =>
                    setTicked(target.checked ? [...ticked, idOf(entry)] : ticked.filter((one) => one !== idOf(entry)))
                  }
                />
              }
              title={entry.value}
              note={`${writerOf(entry.key)}更新`}
              actions={
                <>
                  <IconButton icon="edit" label="编辑" onClick={() => write(entry)} />
                  <IconButton icon="trash" label="删除" onClick={() => remove([entry])} />
                </>
              }
            />
          ),
        )}
      </RowGroup>
    </MemorySection>
  )
}
