/*
 * Removes a skill, with or without asking first. The caller checks `mustAskBefore`: if it is true,
 * it mounts `RemoveSkill`, otherwise it calls `removeSkill` directly. The dialog uses the same
 * function, so success and failure are reported alike both ways. The user's own skills and those
 * of the service have separate texts and separate reminder keys, so silencing one question leaves
 * the other in place.
 */
import { Checkbox, Modal } from 'antd'
import { useState } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { deleteUserSelect } from './selectionApi'
import { isOwn } from './skillRules'

const OWN = {
  title: '删除技能',
  text: '删除技能后将永久删除，确定删除技能吗？',
  done: '删除成功',
  key: 'noRemindDelete',
}
const OF_SERVICE = {
  title: '移出技能',
  text: '移除技能后可在技能广场重新添加，确定移除技能吗？',
  done: '移除成功',
  key: 'noRemindRemove',
}

const questionFor = (skill: SelectionSkillRecord) => (isOwn(skill) ? OWN : OF_SERVICE)

/** From now on without a question, also after a restart. */
function keepSilent(key: string): void {
  // This copy is the one `mustAskBefore` reads, so the question stays away at once, even if the
  // host's store refuses the write below.
  localStorage.setItem(key, 'true')
  ask('store:set', key, true).catch((error: unknown) => console.warn(`"${key}" was not kept`, error))
}

/**
 * The mere presence of the key silences the question; its value is not looked at.
 */
export const mustAskBefore = (skill: SelectionSkillRecord): boolean =>
  localStorage.getItem(questionFor(skill).key) === null

/** Answers whether it is gone; the user has been told. */
export async function removeSkill(skill: SelectionSkillRecord): Promise<boolean> {
  try {
    await deleteUserSelect(skill.id)
    void popups.message.success(questionFor(skill).done)
    return true
  } catch (error) {
    tellFailure(error, '技能没有删除，请重试')
    return false
  }
}

interface RemoveSkillProps {
  skill: SelectionSkillRecord
  onClosed: () => void
  onRemoved: () => Promise<void>
}

export function RemoveSkill({ skill, onClosed, onRemoved }: RemoveSkillProps) {
  const [isOpen, setOpen] = useState(true)
  const [isSilent, setSilent] = useState(false)
  const [isBusy, setBusy] = useState(false)
  const { title, text, key } = questionFor(skill)

  const remove = async (): Promise<void> => {
    setBusy(true)
    const isGone = await removeSkill(skill)
    setBusy(false)
    // After a failure the dialog stays open for another attempt, and the ticked box is not stored
    // yet.
    if (!isGone) return
    // The choice is kept only together with a removal that succeeded; cancelling with the box
    // ticked changes nothing.
    if (isSilent) keepSilent(key)
    setOpen(false)
    await onRemoved()
  }
  return (
    <Modal
      open={isOpen}
      title={title}
      width={327}
      centered
      closable={false}
      mask={{ closable: false }}
      okText="确认"
      cancelText="取消"
      confirmLoading={isBusy}
      onOk={() => void remove()}
      onCancel={() => setOpen(false)}
      afterClose={onClosed}
    >
      <p>{text}</p>
      <Checkbox checked={isSilent} onChange={({ target }) => setSilent(target.checked)}>
        不再提醒
      </Checkbox>
    </Modal>
  )
}
