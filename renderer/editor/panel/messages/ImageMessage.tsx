/*
 * Draws the pictures of an answer as tiles, each of which follows its own loading. A tile starts
 * as held if its address is held back, else as loading; admitting it starts the load, the events
 * of the img end it as there or failed, and a retry goes back to loading. The list of named
 * pictures stays with the parent, which opens the preview from it and passes a single picture on
 * for insertion.
 */
import { useState } from 'react'
import { admitPictures, isHeldBack, placeholderText } from '../../../markdown'
import { savePicture, showPictures } from '../../../preview'
import { loadable } from '../../../shell/loadable'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import type { ChatPicture } from '../../chat/EditorChatMessage'
import { editorMessage } from '../../service/editorMessage'
import css from './messages.module.css'
import { Missing } from './Missing'
import type { MessageProps } from './types'

/** The pictures that were drawn. */
export function ImageMessage({ message: { id, content, status }, onMessageAction }: MessageProps) {
  const { image, images = [] } = content
  // The list wins over the single picture, as it does in getMessageImages, so what is shown
  // matches what is copied or inserted.
  const pictures = images.length > 0 ? images : image ? [image] : []
  if (pictures.length === 0)
    return <Missing>{status === 'thinking' ? '正在思考如何生成图片...' : '[图像内容缺失]'}</Missing>
  // The second of three pictures without an alt is called "生成的图片 2"; one that stands alone gets no
  // number. The name serves as caption, as title in the preview and for saving.
  const named = pictures.map((picture, index) => ({
    ...picture,
    alt: picture.alt || `生成的图片${pictures.length > 1 ? ` ${index + 1}` : ''}`,
  }))
  const open = (picture: ChatPicture): void => {
    // Pictures still held back are left out of the preview, so the position is looked up in the
    // filtered list: with the first of three held, the second opens at 0. The lookup goes by
    // identity, so the picture must be an object out of named.
    const shown = named.filter(({ url }) => !isHeldBack(url))
    const items = shown.map(({ url, alt }) => ({ url, fileName: alt }))
    showPictures(items, shown.indexOf(picture))
  }
  return named.map((picture, index) => (
    <ImageTile
      key={picture.url || index}
      image={picture}
      onOpen={() => open(picture)}
      onInsert={named.length > 1 ? () => onMessageAction(id, 'insert', picture) : undefined}
    />
  ))
}

/**
 * The preview button is there for loading and there, but disabled until the img has loaded; the
 * download is offered only at there.
 */
type Progress = 'held' | 'loading' | 'there' | 'failed'

interface ImageTileProps {
  image: ChatPicture
  onOpen: () => void
  /** Of one among several; the answer's own button inserts them all. */
  onInsert?: () => void
}

function ImageTile({ image: { url, alt }, onOpen, onInsert }: ImageTileProps) {
  const [attempt, setAttempt] = useState(0)
  // Asked once, when the tile mounts; after that only admit, tryAgain and the events of the img
  // move the progress.
  const [progress, setProgress] = useState<Progress>(() => (isHeldBack(url) ? 'held' : 'loading'))
  // A save that fails is reported as a message and leaves the progress as it was, so the picture
  // stays on screen.
  const save = (): void => void savePicture(url, alt).catch(({ message }: Error) => editorMessage.error(message))
  // The address is admitted before the state changes, so that is done by the time the img is first
  // drawn.
  const admit = (): void => {
    admitPictures([url])
    setProgress('loading')
  }
  // While failed is shown no img is mounted; going back to loading mounts a new one, which loads
  // the same address again.
  const tryAgain = (): void => {
    setProgress('loading')
    setAttempt(attempt + 1)
  }
  return (
    <figure className={css.picture}>
      <figcaption>
        <span>{alt}</span>
        {onInsert && <IconButton icon="indent" label="插入这张图片" onClick={onInsert} />}
        {progress === 'there' && <IconButton icon="download" label="下载" onClick={save} />}
      </figcaption>
      {progress === 'held' ? (
        <p>
          <button type="button" className={css.word} title={url} onClick={admit}>
            {placeholderText(url)}
          </button>
        </p>
      ) : progress === 'failed' ? (
        <p role="alert">
          图像加载失败
          <button type="button" className={css.word} onClick={tryAgain}>
            重试
          </button>
        </p>
      ) : (
        <button type="button" aria-label={`预览 ${alt}`} disabled={progress === 'loading'} onClick={onOpen}>
          {progress === 'loading' && <span>加载中...</span>}
          <img
            key={attempt}
            src={loadable(url)}
            alt=""
            data-progress={progress}
            onLoad={() => setProgress('there')}
            onError={() => setProgress('failed')}
          />
        </button>
      )}
    </figure>
  )
}
