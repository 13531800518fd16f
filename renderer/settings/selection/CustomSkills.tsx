/*
 * Shows the dialog for adding or changing a skill and sends the result to the service. The text
 * fields are controlled by state, yet examples and the placeholder are typed into the DOM fields,
 * whose input events then update that state through `onChange`. Saving trims and checks the
 * fields, stores the skill, closes the dialog and lets the parent reload. Closing takes two steps:
 * `isOpen` turns false first, and the parent hears of it through `onClosed` only after the modal
 * has gone.
 */
import { Button, Input, type InputRef, Modal, Popover } from 'antd'
import type { TextAreaRef } from 'antd/es/input/TextArea'
import { useRef, useState, type KeyboardEvent } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { askToDrop, useUnsaved } from '../unsaved'
import css from './selection.module.css'
import { addUserSelect } from './selectionApi'
import { imgList, SkillIcon } from './SkillIcon'
import { hasRoomForSelection, PROMPT_LIMIT, SELECTION } from './skillRules'

const exampleList = [
  { name: '标题', icon: 'bookIcon', prompt: '总结{selection}， 生成一个简洁的文章标题' },
  { name: '周报', icon: 'bagIcon', prompt: '根据{selection}， 写一篇工作周报' },
  { name: '画图', icon: 'cameraIcon', prompt: '基于{selection}生成一张图片' },
]

interface CustomSkillsProps {
  /** The one to change; a new one without it. */
  skill?: SelectionSkillRecord
  /**
   * Called once the dialog has finished closing, after a save as well as after a cancel.
   */
  onClosed: () => void
  /**
   * Called after the service has taken the skill; the confirm button stays busy until it settles.
   */
  onSaved: () => Promise<void>
}

/** Unlike a new value, this can be undone. */
function replaceText(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  // The order matters: `execCommand` works on the focused field, and the selection makes the new
  // text replace the old one instead of joining it.
  field.focus()
  field.select()
  document.execCommand('insertText', false, text)
}

/** The dialog in which a skill is written: a name, a picture and a prompt. */
export function CustomSkills({ skill, onClosed, onSaved }: CustomSkillsProps) {
  // Kept here and not in the parent, so that the modal can play its closing before the parent
  // removes the component.
  const [isOpen, setOpen] = useState(true)
  const [name, setName] = useState(skill?.name ?? '')
  const [icon, setIcon] = useState(skill?.icon ?? 'defaultIcon')
  const [prompt, setPrompt] = useState(skill?.prompt ?? '')
  /** Faults show from the first attempt on. */
  const [isTried, setTried] = useState(false)
  const [isBusy, setBusy] = useState(false)
  const nameField = useRef<InputRef>(null)
  const promptField = useRef<TextAreaRef>(null)
  const isChanged = name !== (skill?.name ?? '') || prompt !== (skill?.prompt ?? '')
  // Once the dialog is closing, the typed text no longer counts as unsaved, even though the
  // component is still mounted.
  useUnsaved(isOpen && isChanged)

  const save = async (): Promise<void> => {
    setTried(true)
    // Names and prompts of nothing but spaces become '' here and stop at the next check. A null id
    // stands for a new skill.
    const fields = { name: name.trim(), prompt: prompt.trim(), icon, id: skill?.id ?? null }
    if (!fields.name || !fields.prompt) return
    setBusy(true)
    try {
      await addUserSelect(fields)
      // Reached only when the service has answered without an error; after a failure the dialog
      // stays open with everything that was typed.
      setOpen(false)
      void popups.message.success(skill ? '修改成功' : '添加成功')
      await onSaved()
    } catch (error) {
      tellFailure(error, '技能没有保存，请重试')
    } finally {
      setBusy(false)
    }
  }
  const addSelection = (): void => {
    const area = promptField.current?.resizableTextArea?.textArea
    if (!area) return
    area.focus()
    // The bounds of the selection are passed along because the placeholder replaces the selected
    // text, so those characters become free. Without room nothing is inserted, which keeps the
    // field's `maxLength` from cutting the placeholder short.
    if (hasRoomForSelection(prompt, area.selectionStart, area.selectionEnd)) {
      document.execCommand('insertText', false, SELECTION)
    }
  }
  const takeExample = (example: (typeof exampleList)[number]): void => {
    const [input, area] = [nameField.current?.input, promptField.current?.resizableTextArea?.textArea]
    // Both fields are checked before anything changes, so an example is taken whole or not at all.
    if (!input || !area) return
    setIcon(example.icon)
    replaceText(input, example.name)
    replaceText(area, example.prompt)
  }
  // Gives false while there is nothing to show, which React renders as nothing.
  const fault = (text: string, isMissing: boolean) =>
    isTried &&
    isMissing && (
      <span className={css.fault} role="alert">
        {text}
      </span>
    )
  return (
    <Modal
      open={isOpen}
      title="自定义添加"
      width={473}
      centered
      closable={{ 'aria-label': '关闭' }}
      mask={{ closable: false }}
      okText={skill ? '确认修改' : '确认添加'}
      cancelText="取消"
      confirmLoading={isBusy}
      onOk={() => void save()}
      onCancel={() => (isChanged ? askToDrop(() => setOpen(false)) : setOpen(false))}
      afterClose={onClosed}
    >
      <div className={css.label}>
        名称和图标 <em aria-hidden="true">*</em>
        {fault('请输入名称', !name.trim())}
      </div>
      <div className={css.line}>
        <IconChoice icon={icon} onChoose={setIcon} />
        <Input
          ref={nameField}
          autoFocus
          aria-label="名称"
          placeholder="请输入名称"
          maxLength={10}
          showCount
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
      </div>
      <div className={css.line}>
        示例：
        {exampleList.map((example) => (
          <Button key={example.name} size="small" onClick={() => takeExample(example)}>
            {example.name}
          </Button>
        ))}
      </div>
      <div className={css.label}>
        使用特殊字符串
        <Button size="small" onClick={addSelection}>
          {SELECTION}
        </Button>
        代表划词选中的文字 <em aria-hidden="true">*</em>
        {fault('请输入提示词', !prompt.trim())}
      </div>
      <Input.TextArea
        ref={promptField}
        aria-label="提示词"
        placeholder="请输入提示词"
        rows={4}
        maxLength={PROMPT_LIMIT}
        value={prompt}
        onChange={({ target }) => setPrompt(target.value)}
      />
    </Modal>
  )
}

/**
 * The button with the current icon and the popover of choices. Choosing one reports its key to the
 * parent and closes the popover; the parent holds the chosen icon.
 */
function IconChoice({ icon, onChoose }: { icon: string; onChoose: (icon: string) => void }) {
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const close = (): void => {
    setOpen(false)
    // The choice that had the focus disappears with the popover, so the focus goes back to the
    // button that opened it.
    button.current?.focus()
  }
  // React events bubble along the component tree, so keys pressed inside the popover arrive here
  // although its content is rendered elsewhere in the DOM. With the popover closed, Escape passes
  // on to the dialog.
  const handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape' || !isOpen) return
    event.preventDefault()
    event.stopPropagation() // the dialog stays open
    close()
  }
  return (
    <span onKeyDown={handleKeyDown}>
      <Popover
        open={isOpen}
        onOpenChange={setOpen}
        trigger="click"
        placement="bottomLeft"
        arrow={false}
        title="图标"
        content={
          <div className={css.icons}>
            {imgList.map(([key, , name], index) => (
              <button
                key={key}
                type="button"
                autoFocus={index === 0}
                aria-label={name}
                aria-pressed={key === icon}
                onClick={() => {
                  onChoose(key)
                  close()
                }}
              >
                <SkillIcon name={key} />
              </button>
            ))}
          </div>
        }
      >
        <Button ref={button} aria-label="选择技能图标" aria-expanded={isOpen} icon={<SkillIcon name={icon} />} />
      </Popover>
    </span>
  )
}
