/*
 * Shows the persona memories as rows, with an editor in place of the one that is being written.
 * `useEdited` holds which entry that is and guards unsaved text when another is opened. Saving and
 * deleting both go through `change`, so each waits its turn and is followed by a reload before
 * success is told. Failures end here as messages.
 */
import type { PersonaMemory, TaskMemoryTree } from '../../../shared/service/memories'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { isoTimeFormate } from '../../shell/utilities'
import { askToDelete } from './askToDelete'
import { EditInput } from './EditInput'
import { deleteSingleQuenbyMemory, editQuenbyMemory } from './memoriesApi'
import { MemorySection } from './MemorySection'
import { splitPersona, writerOf } from './sceneRules'
import { useEdited } from './useEdited'

const idOf = ({ memId }: PersonaMemory): string => memId

/**
 * Props shared by the lists that the page can choose between for a tree.
 */
export interface TaskListProps {
  memoryTree: TaskMemoryTree
  /**
   * Settles after the reload that follows `work`, and rejects when `work` fails, so callers catch
   * the error themselves.
   */
  change: (work: () => Promise<unknown>) => Promise<void>
}

/** What the assistant's persona is made of. */
export function TaskMemoryList({ memoryTree, change }: TaskListProps) {
  // Entries are told apart by `memId`, so an entry is still the edited one after a reload has
  // brought a new object for it.
  const { isEdited, withEdited, open, finish, setChanged } = useEdited(idOf)

  const edit = async (memory: PersonaMemory, text: string): Promise<void> => {
    try {
      // The editor holds only the value, so the key is put back in front: with data 'time:18:05'
      // and the new text '19:30', 'time:19:30' is sent.
      await change(() => editQuenbyMemory(memory.memId, `${splitPersona(memory.data).key}:${text}`))
      // Comes after `change`, so the row that replaces the editor already has the reloaded value.
      // When the change fails this is skipped, and the editor stays open with its text.
      finish(memory)
      void popups.message.success('修改成功')
    } catch (error) {
      tellFailure(error, '修改失败')
    }
  }
  // The error is caught inside the callback, so the promise that the dialog waits for resolves
  // after a failure too.
  const remove = (memId: string): void =>
    askToDelete('确认删除记忆？', async () => {
      try {
        await change(() => deleteSingleQuenbyMemory(memId))
        void popups.message.success('删除成功')
      } catch (error) {
        tellFailure(error, '删除失败')
      }
    })
  // A tree without memory information gives an empty section.
  const memories = memoryTree.memoryInfo?.memoryList ?? []
  return (
    <MemorySection title={memoryTree.taskDisplayName}>
      <RowGroup>
        {withEdited(memories).map((memory) => {
          const { memId, updateTime } = memory
          // Splits at the first colon: the value becomes the title or the text to edit, while the
          // key only decides which writer the note names.
          const { key, value } = splitPersona(memory.data)
          return isEdited(memory) ? (
            <EditInput
              key={memId}
              defaultValue={value}
              onConfirm={(text) => edit(memory, text)}
              onClose={() => open()}
              onChanged={setChanged}
            />
          ) : (
            <Row
              key={memId}
              title={value}
              note={`${isoTimeFormate(updateTime * 1000)}\u00A0${writerOf(key)}更新`}
              actions={
                <>
                  <IconButton icon="edit" label="编辑" onClick={() => open(memory)} />
                  <IconButton icon="trash" label="删除" onClick={() => remove(memId)} />
                </>
              }
            />
          )
        })}
      </RowGroup>
    </MemorySection>
  )
}
