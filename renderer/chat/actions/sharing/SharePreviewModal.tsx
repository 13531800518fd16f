/*
 * Shows the chosen questions and answers once more in a dialog, above a button for copying their
 * link. The caller owns the state: it decides whether the dialog is open, hands in the records in
 * reading order and acts on closing and copying. Each record becomes one entry, drawn as a
 * question or as an answer by its `origin`, with the same panels for thinking, reports and sources
 * that the answers module offers.
 */
import { CloseOutlined, LinkOutlined } from '@ant-design/icons'
import { Avatar, Button, Modal } from 'antd'
import { useAtomValue } from 'jotai'
import {
  AttachmentList,
  DeepThinkPanel,
  MathThinkingPanel,
  MultiModeAnswerBlock,
  Report,
  TraceSourceList,
} from '../../../answers'
import { answerText, type ChatRecord, firstText, normalizeTurnAttachments } from '../../../conversation'
import { loadable } from '../../../shell/loadable'
import { avatar } from '../../../shell/state/account'
import { ProductLogo } from '../../../shell/ui/marks/ProductLogo'
import { MarkdownAnswer } from '../../../markdown'
import css from './sharing.module.css'

interface SharePreviewModalProps {
  sharePreviewVisible: boolean
  onCancel: () => void
  /**
   * The dialog doesn't close itself after this; it stays until the caller changes
   * `sharePreviewVisible`.
   */
  onCopyLink: () => void
  /** Questions and answers as they shall be read. */
  shareList: readonly (ChatRecord | null)[]
}

/**
 * Nulls in the list are skipped, so a turn that lacks one of its halves still shows the other. The
 * key joins sid and id, which keeps two records apart when only one of these differs. The entries
 * are removed from the page when the dialog is hidden.
 */
export function SharePreviewModal({ sharePreviewVisible, onCancel, onCopyLink, shareList }: SharePreviewModalProps) {
  return (
    <Modal
      open={sharePreviewVisible}
      onCancel={onCancel}
      centered
      width={900}
      closable={false}
      footer={null}
      destroyOnHidden
      title={
        <div className={css.heading}>
          分享内容预览
          <Button type="text" aria-label="关闭分享预览" icon={<CloseOutlined />} onClick={onCancel} />
        </div>
      }
    >
      <div className={css.preview}>
        {shareList.map(
          (record) => record && <Entry key={`${firstText(record.sid)}-${firstText(record.id)}`} record={record} />,
        )}
      </div>
      <Button type="primary" className={css.copy} icon={<LinkOutlined aria-hidden />} onClick={onCopyLink}>
        复制分享链接
      </Button>
    </Modal>
  )
}

/**
 * Whatever isn't 'req' is drawn as an answer. An answer with `protocolType` 1 goes to the report
 * view in place of Markdown, and sources are listed only for a 'search' answer without
 * `thinkPeriods`.
 */
function Entry({ record }: { record: ChatRecord }) {
  // Read for answers too, though only questions show it, because a hook can't be called
  // conditionally. Without a picture the avatar falls back to its text.
  const picture = useAtomValue(avatar)
  return (
    <div className={css.entry}>
      {record.origin === 'req' ? (
        <>
          <Avatar size={28} src={picture ? loadable(picture) : undefined}>
            我
          </Avatar>
          <div>
            {record.quote && (
              <blockquote className={css.quote} title={record.quote}>
                {record.quote}
              </blockquote>
            )}
            <p className={css.question}>{record.message}</p>
            <AttachmentList attachments={normalizeTurnAttachments(record)} />
          </div>
        </>
      ) : (
        <>
          <ProductLogo width={28} height={28} />
          <div>
            <MathThinkingPanel answerItem={record} />
            <DeepThinkPanel answerItem={record} />
            {record.protocolType === 1 ? (
              <Report answer={record} />
            ) : (
              <MarkdownAnswer mdText={answerText(record)} isAnswerComplete showQuote={false} />
            )}
            <MultiModeAnswerBlock answerObj={record} />
            {record.sourceType === 'search' && !record.thinkPeriods && (
              <TraceSourceList traceSource={record.traceSource} clickBanned />
            )}
          </div>
        </>
      )}
    </div>
  )
}
