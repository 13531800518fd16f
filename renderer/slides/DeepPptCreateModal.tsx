/*
 * Draws the dialog that leads from a report to its slides, around one maker that holds the state.
 * The body, the footer and the file drops all work on that maker, and the dialog follows its
 * `process` to choose between template cards and outline. The back button and the modal's own
 * cancel both go through `leave`, which asks first if something was changed; the footer's `onDone`
 * closes without asking.
 */
import { Modal } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import type { ReportFile } from '../answers'
import { popups } from '../shell/popups'
import { Icon } from '../shell/ui/marks/Icon'
import { holdConversation } from '../shell/useHold'
import { IconButton } from '../shell/ui/marks/IconButton'
import css from './DeepPptCreateModal.module.css'
import { fileDrops } from './fileDrops'
import { OutlineMaker } from './OutlineMaker'
import { PptOutlineBody } from './PptOutlineBody'
import { PptTemplateCards } from './PptTemplateCards'
import { PptTemplateFooter } from './PptTemplateFooter'
import { useOutlineMaker } from './useOutlineMaker'

interface DeepPptCreateModalProps {
  report: ReportFile
  /**
   * The modal is open for as long as it is mounted, so the caller has to take the component away
   * here.
   */
  onClose: () => void
}

/** From a report to its slides: a template, then the outline. Closing it ends whatever is on its way. */
export function DeepPptCreateModal({ report, onClose }: DeepPptCreateModalProps) {
  // Made once, at the first render: a different `report` given later is not taken up without a new
  // mount.
  const [maker] = useState(() => OutlineMaker.ofReport(report))
  const process = useStore(maker.state, (state) => state.process)
  // Asks for the deck and not for the step, since a user who went back to the templates still has
  // an outline to lose.
  const hasOutline = useStore(maker.state, ({ deck }) => deck !== undefined)
  useOutlineMaker(maker, holdConversation)

  const leave = (): void => {
    // Read at the press, so it needs no subscription to the store.
    if (!maker.isChanged) return onClose()
    popups.modal.confirm({
      title: '确认离开大纲',
      content: '是否仍要离开？你对大纲和设置的修改将丢失。',
      cancelText: '继续编辑',
      okText: '仍要离开',
      okButtonProps: { danger: true },
      focusable: { autoFocusButton: 'cancel' },
      onOk: onClose,
    })
  }
  // While `process` is neither of the two named below, no step is marked as current, though the
  // outline body is shown.
  const step = (name: string, isCurrent: boolean) => <span aria-current={isCurrent ? 'step' : undefined}>{name}</span>
  return (
    <Modal
      open
      centered
      closable={false}
      mask={{ closable: false }}
      // a slip must not cost a changed outline
      keyboard={!hasOutline}
      width="min(1120px, calc(100vw - 48px))"
      classNames={{ container: css.dialog, body: css.body, footer: css.footer }}
      title={
        <div className={css.header}>
          <IconButton icon="back" label="返回" onClick={leave} />
          {step('模板生成', process === 'select-template')}
          <Icon name="chevron" size={16} />
          {step('生成设置', process === 'edit-outline')}
        </div>
      }
      wrapProps={fileDrops(maker)}
      footer={<PptTemplateFooter maker={maker} onDone={onClose} />}
      onCancel={leave}
    >
      {process === 'select-template' ? <PptTemplateCards /> : <PptOutlineBody maker={maker} />}
    </Modal>
  )
}
