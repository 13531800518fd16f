/*
 * Renders the skills as a sortable list and turns drags, edits and removals into calls to the
 * parent. It holds no order of its own: a finished drag hands a rearranged copy to `onSort`, and
 * the rows move for good when new `skills` come back. A removal either goes straight to the
 * service or first opens the `RemoveSkill` dialog, and `onRemoved` follows once the skill is gone.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import {
  arrayMove,
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import { Fragment, useState } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import { RowGroup } from '../../shell/ui/rows/Row'
import { mustAskBefore, RemoveSkill, removeSkill } from './RemoveSkill'
import css from './selection.module.css'
import { SkillIcon } from './SkillIcon'
import { isOwn, isRemovable, UNFOLDED } from './skillRules'

interface DragListProps {
  skills: SelectionSkillRecord[]
  onSort: (skills: SelectionSkillRecord[]) => void
  onEdit: (skill: SelectionSkillRecord) => void
  onRemoved: () => Promise<void>
}

/** The skills in their order, which the user changes with the pointer or the keyboard. */
export function DragList({ skills, onSort, onEdit, onRemoved }: DragListProps) {
  // The skill whose removal awaits the user's answer; the dialog is mounted as long as this is
  // set.
  const [removed, setRemoved] = useState<SelectionSkillRecord>()
  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  )
  // Counts from 0 and gives -1 for an id that is not in the list.
  const positionOf = (id: UniqueIdentifier): number => skills.findIndex((skill) => skill.id === id)

  const handleDragEnd = ({ active, over }: DragEndEvent): void => {
    // Nothing is reported when the skill is dropped over no target or over itself. With [A, B, C],
    // dropping A on C moves index 0 to 2 and gives [B, C, A].
    if (over && over.id !== active.id) onSort(arrayMove(skills, positionOf(active.id), positionOf(over.id)))
  }
  const remove = async (skill: SelectionSkillRecord): Promise<void> => {
    // Where a question is needed, the dialog does the removal and calls `onRemoved` itself.
    // Otherwise the list is refreshed only if `removeSkill` answers true.
    if (mustAskBefore(skill)) setRemoved(skill)
    else if (await removeSkill(skill)) await onRemoved()
  }
  // Positions are spoken from 1. The list keeps its order during a drag, so dragging the first
  // skill over the third says '第 3 位'. Without a target the text is empty.
  const place = (id?: UniqueIdentifier): string => (id === undefined ? '' : `第 ${positionOf(id) + 1} 位`)
  const announcements: Announcements = {
    onDragStart: ({ active }) => `已拿起，${place(active.id)}`,
    onDragOver: ({ over }) => place(over?.id),
    onDragEnd: ({ over }) => `已放到${place(over?.id)}`,
    onDragCancel: () => '已放回原处',
  }
  // The first row is fixed: it does not call `useSortable`, so it can be neither dragged nor a
  // target. The folding note comes before the skill at index `UNFOLDED`, so exactly that many
  // skills stand above it, and it is missing when there are no more than that.
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={{
        announcements,
        screenReaderInstructions: { draggable: '按空格键拿起，用方向键移动，再按空格键放下，按 Esc 键取消。' },
      }}
      onDragEnd={handleDragEnd}
    >
      <SortableContext items={skills} strategy={verticalListSortingStrategy}>
        <RowGroup label="技能">
          <li className={css.skill}>
            <span className={css.handle}>
              <Icon name="pin" size={16} />
            </span>
            <ProductLogo width={20} height={20} />
            <span className={css.name}>问问Ondrel</span>
          </li>
          {skills.map((skill, index) => (
            <Fragment key={skill.id}>
              {index === UNFOLDED && <li className={css.folded}>以下排序功能将被折叠</li>}
              <Skill skill={skill} onEdit={onEdit} onRemove={(one) => void remove(one)} />
            </Fragment>
          ))}
        </RowGroup>
      </SortableContext>
      {removed && <RemoveSkill skill={removed} onClosed={() => setRemoved(undefined)} onRemoved={onRemoved} />}
    </DndContext>
  )
}

interface SkillProps {
  skill: SelectionSkillRecord
  onEdit: (skill: SelectionSkillRecord) => void
  onRemove: (skill: SelectionSkillRecord) => void
}

/**
 * One sortable row. The drag listeners sit on the grip button alone, so pressing the edit or
 * remove button does not start a drag.
 */
function Skill({ skill, onEdit, onRemove }: SkillProps) {
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, transform, transition, isDragging } = useSortable({
    id: skill.id,
  })
  // Only the vertical part of the movement is used, so a row cannot leave the list sideways.
  const style = { transform: transform ? `translateY(${transform.y}px)` : undefined, transition }
  return (
    <li ref={setNodeRef} className={css.skill} style={style} data-dragging={isDragging || undefined}>
      <button
        ref={setActivatorNodeRef}
        type="button"
        className={css.handle}
        {...attributes}
        {...listeners}
        aria-label={`移动${skill.name}`}
      >
        <Icon name="grip" size={16} />
      </button>
      <SkillIcon name={skill.icon} />
      <span className={css.name}>{skill.name}</span>
      {isOwn(skill) && <IconButton icon="edit" label="编辑" onClick={() => onEdit(skill)} />}
      {isRemovable(skill) && <IconButton icon="trash" label="删除" onClick={() => onRemove(skill)} />}
    </li>
  )
}
