/*
 * Two buttons for work on a résumé: one hands over to `onChoose` to pick files, the other opens a
 * menu of ready-made questions. A chosen entry goes through `askSkill` of the draft straight to
 * the chat, and the result, a refusal or null, to `tellRefusal`. What is being typed in the field
 * isn't touched.
 */
import { Dropdown } from 'antd'
import { useRef, useState } from 'react'
import { useStore } from 'zustand'
import { useAIEditor } from '../useAIEditor'
import { tellRefusal } from '../tellRefusal'
import { MOST_FILES } from './attachments'
import css from './ChatInput.module.css'

/** The label is sent as instruction. */
const RESUME_SKILLS = [
  { key: 'key1', label: '模拟面试', content: '请基于我的简历进行模拟面试' },
  { key: 'key3', label: '优化建议', content: '请分析我的简历并提供优化建议' },
]

/** For whoever writes a résumé. */
export function ResumeModeButtons({ onChoose }: { onChoose: () => Promise<void> }) {
  const { draft } = useAIEditor()
  // Selects a yes or no instead of the list, so progress of uploads doesn't redraw the buttons;
  // only reaching or leaving the limit does.
  const isFull = useStore(draft.uploads.files, ({ length }) => length >= MOST_FILES)
  const quote = useStore(draft.store, (state) => state.quote)
  const skills = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const handleOpenChange = (willOpen: boolean): void => {
    setOpen(willOpen)
    // `autoFocus` moves the focus into the menu when it opens, so closing has to bring it back to
    // the button.
    if (!willOpen) skills.current?.focus()
  }
  const ask = (key: string): void => {
    const skill = RESUME_SKILLS.find((one) => one.key === key)
    if (skill) tellRefusal(draft.askSkill(skill.content, skill.label))
  }
  return (
    <>
      <button
        type="button"
        className={css.tool}
        title={isFull ? '已达到最大文件数量 (10个)' : '上传简历'}
        disabled={isFull}
        onClick={() => void onChoose()}
      >
        简历
      </button>
      <Dropdown
        trigger={['click']}
        placement="topLeft"
        menu={{ items: RESUME_SKILLS, onClick: ({ key }) => ask(key) }}
        open={isOpen}
        onOpenChange={handleOpenChange}
        autoFocus
      >
        <button
          ref={skills}
          type="button"
          className={css.tool}
          title={quote ? '对选中文本使用技能评估' : '技能评估'}
          aria-expanded={isOpen}
        >
          技能
        </button>
      </Dropdown>
    </>
  )
}
