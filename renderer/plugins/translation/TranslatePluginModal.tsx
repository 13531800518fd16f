/*
 * Offers three ways to translate as tabs of one dialog and hands the finished question to `ask`. A
 * form is mounted when its tab is first visited and is only hidden afterwards. The refs for form
 * and pane belong to the current tab alone, so submitting and focusing reach the form that the
 * user sees.
 */
import { Button, Segmented } from 'antd'
import { useEffect, useRef, useState } from 'react'
import { configuration } from '../../shell/configuration'
import type { DialogForm } from '../DialogForm'
import { DialogFrame } from '../DialogFrame'
import css from '../dialogs.module.css'
import type { DialogQuestion } from '../dialogQuestion'
import type { PluginDialogProps } from '../pluginDialogs'
import { GeneratedTranslateForm } from './GeneratedTranslateForm'
import { ImageTranslateForm } from './ImageTranslateForm'
import { TextTranslateForm } from './TextTranslateForm'

/**
 * The order here is the order of the tabs, and the keys are the values that the switch reports.
 * Each form has to answer `getData` through its ref, as `submit` knows it by nothing else.
 */
const TABS = {
  text: { label: '文本翻译', Form: TextTranslateForm },
  generate: { label: 'AI生成翻译', Form: GeneratedTranslateForm },
  image: { label: '图片翻译', Form: ImageTranslateForm },
}
type Tab = keyof typeof TABS

/** Translates a text, a picture, or what is written first. */
export function TranslatePluginModal({ isOpen, ask, onClose }: PluginDialogProps) {
  const [tab, setTab] = useState<Tab>('text')
  /** They stay: each holds what was typed or chosen in it. */
  const [opened, setOpened] = useState<readonly Tab[]>([tab])
  const form = useRef<DialogForm<DialogQuestion>>(null)
  const pane = useRef<HTMLDivElement>(null)
  // the forms take the focus themselves only when they are new
  useEffect(() => pane.current?.querySelector('textarea')?.focus(), [tab])

  const turnTo = (next: Tab): void => {
    setTab(next)
    // A name is added once, since it is also the key of its pane: text, image and text again leave
    // text and image.
    if (!opened.includes(next)) setOpened([...opened, next])
  }

  const submit = (): void => {
    const question = form.current?.getData()
    // Without a question nothing is asked and the dialog stays as it is. `failure` stands last, so
    // it wins over one from the form.
    if (question) ask({ ...question, failure: '翻译插件开小差了，请稍后重试' })
  }
  return (
    <DialogFrame
      title="Brantic智能翻译"
      width={577}
      className="translate-plugin-modal"
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      <Segmented<Tab>
        aria-label="翻译什么"
        block
        options={Object.entries(TABS).map(([value, { label }]) => ({ value: value as Tab, label }))}
        value={tab}
        onChange={turnTo}
      />
      {opened.map((name) => {
        // The key stays with the name, so React keeps the state of a form while its tab is hidden.
        const { Form } = TABS[name]
        return (
          <div key={name} ref={name === tab ? pane : null} hidden={name !== tab} className={css.pane}>
            <Form ref={name === tab ? form : null} />
          </div>
        )
      })}
      <div className={css.footer}>
        <p className={css.note}>
          如想体验更多语种的文本翻译、文档、音视频翻译，请前往
          <a href={configuration.pluginSites.translation} target="_blank" rel="noopener">
            Brantic翻译平台
          </a>
        </p>
        <Button type="primary" htmlType="submit">
          {tab === 'generate' ? '开始生成' : '开始翻译'}
        </Button>
      </div>
    </DialogFrame>
  )
}
