import type { TaskMemoryTree } from '../../../shared/service/memories'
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

export interface TaskListProps {
  memoryTree: TaskMemoryTree
  change: (work: () => Promise<unknown>) => Promise<void>
}

/** What the assistant's persona is made of. */
export function TaskMemoryList({ memoryTree, change }: TaskListProps) {
  const { edited, open, finish, setChanged } = useEdited()

  const edit = async (memId: string, key: string, text: string): Promise<void> => {
    try {
      await change(() => editQuenbyMemory(memId, `${key}:${text}`))
      finish(memId)
      void popups.message.success('修改成功')
    } catch (error) {
      tellFailure(error, '修改失败')
    }
  }
  const remove = (memId: string): void =>
    askToDelete('确认删除记忆？', async () => {
      try {
        await change(() => deleteSingleQuenbyMemory(memId))
        void popups.message.success('删除成功')
      } catch (error) {
        tellFailure(error, '删除失败')
      }
    })
  const memories = memoryTree.memoryInfo?.memoryList ?? []
  return (
    <MemorySection title={memoryTree.taskDisplayName}>
      <RowGroup>
        {memories.map(({ memId, data, updateTime }) => {
          const { key, value } = splitPersona(data)
          return memId === edited ? (
            <EditInput
              key={memId}
              defaultValue={value}
              onConfirm={(text) => edit(memId, key, text)}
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
                  <IconButton icon="edit" label="编辑" onClick={() => open(memId)} />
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
