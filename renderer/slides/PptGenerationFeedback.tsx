/*
 * Shows a like and a dislike thumb, each with a popover form for reasons and a remark, and sends
 * the answer through likeOrDislike. A click on a thumb goes through show, which opens its form;
 * send then takes the reasons and remark from the state. Both forms share that state, so show
 * empties it when the other thumb is taken. After a successful send both thumbs stay disabled as
 * long as the component is mounted.
 */
import { Button, Input, Popover } from 'antd'
import { type KeyboardEvent, useState } from 'react'
import { ActionButton } from '../answers'
import { popups } from '../shell/popups'
import { holdConversation, useHold } from '../shell/useHold'
import css from './PptGenerationFeedback.module.css'
import { likeOrDislike } from './slidesApi'

/** What the service is told, and what the user reads. */
const REASONS = {
  WORD_OPTIONS: {
    like: { logical: '条理清楚', accurate: '内容准确', fitting: '符合要求', efficient: '节省时间' },
    dislike: { disordered: '条理不清', inaccurate: '内容有误', unfitting: '不符合要求', incomplete: '内容不完整' },
  },
}
type Kind = keyof (typeof REASONS)['WORD_OPTIONS']
const KINDS: readonly { kind: Kind; label: string; comment: 1 | 2 }[] = [
  { kind: 'like', label: '点赞', comment: 1 },
  { kind: 'dislike', label: '点踩', comment: 2 },
]

interface PptGenerationFeedbackProps {
  /** Which reasons are offered. */
  from: keyof typeof REASONS
  /** What it is about. */
  getParams: () => { supplyId: string }
  showLine?: boolean
  /** Pixels between the two. */
  spaceSize?: number
}

/** Whether the user likes what was made, and why. It is told once. */
export function PptGenerationFeedback(props: PptGenerationFeedbackProps) {
  const { from, getParams, showLine = true, spaceSize = 10 } = props
  // Undefined while no form is shown. It is apart from kind because kind outlasts the closing,
  // which lets show recognise the thumb whose entries are still there.
  const [open, setOpen] = useState<Kind>()
  /** What was filled in is for this one. */
  const [kind, setKind] = useState<Kind>()
  const [reasons, setReasons] = useState<readonly string[]>([])
  const [remark, setRemark] = useState('')
  const [isSending, setSending] = useState(false)
  // Set only after the service took the opinion; a failed send leaves it undefined, so the user
  // can try again.
  const [sent, setSent] = useState<Kind>()
  useHold(open !== undefined && remark.trim() !== '', holdConversation)

  const clear = (): void => {
    setReasons([])
    setRemark('')
  }
  const show = (clicked: Kind): void => {
    if (sent) return
    // Like filled in, closed by a click outside and opened again still has its entries; opening
    // dislike instead empties them, since reasons of one kind don't exist in the other.
    if (clicked !== kind) clear()
    setKind(clicked)
    setOpen(clicked)
  }
  // For cancel and a successful send. Escape and a click outside only unset open, and so keep what
  // was filled in.
  const close = (): void => {
    setOpen(undefined)
    clear()
  }
  const send = async (comment: 1 | 2): Promise<void> => {
    setSending(true)
    try {
      // The keys go out joined by commas in the order they were picked: logical, then efficient
      // gives "logical,efficient". Taking one away and picking it again puts it last. The remark
      // goes as typed, untrimmed.
      await likeOrDislike({ ...getParams(), order: reasons.join(','), comment, remark })
      setSent(kind)
      close()
      void popups.message.success('反馈提交成功')
    } catch (error) {
      // The form stays open with its entries.
      console.warn('The opinion was not taken', error)
      void popups.message.error('反馈提交失败')
    } finally {
      setSending(false)
    }
  }
  const toggle = (value: string): void =>
    setReasons(reasons.includes(value) ? reasons.filter((one) => one !== value) : [...reasons, value])

  const handleKey = (event: KeyboardEvent<HTMLElement>): void => {
    // With no form open, Escape passes through to whatever surrounds the thumbs.
    if (event.key !== 'Escape' || !open) return
    event.stopPropagation() // what is around stays
    // Focus returns to the thumb before the form closes; otherwise it would be left in a field
    // that disappears.
    event.currentTarget.querySelector<HTMLElement>('[data-open=true] button')?.focus()
    setOpen(undefined)
  }

  // Called as a function, not used as a component: a component declared in here would be a new
  // type at each drawing, and the text area would lose its focus with each key.
  const form = (of: Kind, comment: 1 | 2) => (
    <div className={css.form}>
      <div role="group" aria-label="原因" className={css.reasons}>
        {Object.entries(REASONS[from][of]).map(([value, label]) => (
          <button key={value} type="button" aria-pressed={reasons.includes(value)} onClick={() => toggle(value)}>
            {label}
          </button>
        ))}
      </div>
      <Input.TextArea
        aria-label="补充说明"
        placeholder="还有什么需要我们知道？"
        autoSize={{ minRows: 4, maxRows: 6 }}
        maxLength={250}
        value={remark}
        onChange={({ target }) => setRemark(target.value)}
      />
      <div className={css.buttons}>
        <Button onClick={close}>取消</Button>
        <Button
          type="primary"
          loading={isSending}
          disabled={reasons.length === 0 && !remark.trim()}
          onClick={() => void send(comment)}
        >
          确认
        </Button>
      </div>
    </div>
  )
  return (
    <span className={css.control} style={{ gap: spaceSize }} onKeyDown={handleKey}>
      {KINDS.map(({ kind: one, label, comment }, index) => (
        <span key={one} className={css.thumb} data-open={open === one}>
          {showLine && index > 0 && '|'}
          <Popover
            trigger="click"
            placement="topLeft"
            title="生成效果反馈"
            open={open === one}
            onOpenChange={(isOpen) => (isOpen ? show(one) : setOpen(undefined))}
            content={form(one, comment)}
            // Tab goes on from the button into the form
            getPopupContainer={(button) => button.parentElement!}
          >
            <span>
              <ActionButton
                action={one}
                label={label}
                pressed={sent === one}
                expanded={open === one}
                disabled={sent !== undefined}
              />
            </span>
          </Popover>
        </span>
      ))}
    </span>
  )
}
