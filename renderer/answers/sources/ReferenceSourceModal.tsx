/*
 * Shows one cited source in a dialog that its owner opens by rendering it and closes through
 * `onClose`. Until the details are there it shows loading rows, or a retry notice after a failure.
 * Once they are, `readDetails` brings them into one form, and the source's type decides between a
 * player, an outlined picture and plain text.
 */
import { Modal } from 'antd'
import { type MouseEvent, useMemo } from 'react'
import { MarkdownAnswer } from '../../markdown'
import { showPictures } from '../../preview'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import type { ReferenceSourceInfo } from './findCited'
import { OutlinedPicture } from './OutlinedPicture'
import { RangeAudioPlayer } from './RangeAudioPlayer'
import { RangeVideoPlayer } from './RangeVideoPlayer'
import { pictureOf, readDetails, timeLabel } from './readDetails'
import css from './source.module.css'
import { useFocusReturn } from '../../shell/ui/floating/useFocusReturn'

interface ReferenceSourceModalProps {
  sourceInfo: ReferenceSourceInfo
  onRetry: () => void
  onClose: () => void
}

/** One cited source: a passage, a span of a recording or a film, or a picture. */
export function ReferenceSourceModal({ sourceInfo, onRetry, onClose }: ReferenceSourceModalProps) {
  useFocusReturn()
  // `info` is checked before `failed`, so details that are present are shown in either case. The
  // index serves as the key of `Source`, so another mark mounts it afresh and no player state
  // carries over.
  const { info, failed, index } = sourceInfo
  return (
    <Modal
      open
      centered
      width={560}
      title="参考来源"
      footer={null}
      keyboard={false}
      mask={{ closable: false }}
      onCancel={onClose}
    >
      {info ? (
        <Source key={index} sourceInfo={sourceInfo} />
      ) : failed ? (
        <StateNotice kind="failed" title="没能读取来源" action={{ label: '重试', onClick: onRetry }} />
      ) : (
        <LoadingRows label="加载中" />
      )}
    </Modal>
  )
}

function Source({ sourceInfo }: { sourceInfo: ReferenceSourceInfo }) {
  const { type, info, index } = sourceInfo
  // Read again only when `sourceInfo` is another object; changing it in place would leave the old
  // details on show.
  const { address, range, passage, text, heard, regions } = useMemo(() => readDetails(sourceInfo), [sourceInfo])
  // Null for documents and pictures, which have nothing to play.
  const Player = type === 'audio' ? RangeAudioPlayer : type === 'video_subtitles' ? RangeVideoPlayer : null
  const showPicture = ({ target }: MouseEvent): void => {
    // One handler serves the whole passage: the click may land on something inside a tag, so the
    // nearest enclosing tag is looked for.
    const tag = target instanceof Element && target.closest<HTMLElement>('.doc-image-source-tag')
    // The tag's `data-unusedkey` is the key into the source's `references`. An unknown key or an
    // address that isn't a web address gives an empty string, and the click then does nothing.
    const picture = tag && pictureOf(info ?? {}, tag.dataset.unusedkey ?? '')
    if (picture) showPictures([{ url: picture, fileName: '来源中的图片' }])
  }
  return (
    <div className={css.source}>
      {Player && (
        <>
          <p className={css.label}>
            <span className={css.mark}>{index}</span>
            {range && timeLabel(type, range)}
          </p>
          {address ? <Player sourceUrl={address} timeRange={range} /> : <p>这条来源没有可以播放的文件</p>}
        </>
      )}
      {type === 'image' && address && <OutlinedPicture address={address} regions={regions} />}
      {text && (
        <MarkdownAnswer mdText={text} isAnswerComplete sourceIndex={index} showQuote={false} onClick={showPicture} />
      )}
      {type === 'audio' && (heard || passage.length > 0) && <h3 className={css.caption}>音频原文识别</h3>}
      {heard && <p>{heard}</p>}
      {passage.length > 0 && (
        <blockquote className={css.passage}>
          {passage.map(({ content, highlight }, place) => (highlight ? <mark key={place}>{content}</mark> : content))}
        </blockquote>
      )}
    </div>
  )
}
