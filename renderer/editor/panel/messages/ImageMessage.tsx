import { useState } from 'react'
import { savePicture, showPictures } from '../../../preview'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import type { ChatPicture } from '../../chat/EditorChatMessage'
import { editorMessage } from '../../service/editorMessage'
import css from './messages.module.css'
import { Missing } from './Missing'
import type { MessageProps } from './types'

/** The pictures that were drawn. */
export function ImageMessage({ message: { content, status } }: MessageProps) {
  const { image, images = [] } = content
  const pictures = images.length > 0 ? images : image ? [image] : []
  if (pictures.length === 0)
    return <Missing>{status === 'thinking' ? '正在思考如何生成图片...' : '[图像内容缺失]'}</Missing>
  const named = pictures.map((picture, index) => ({
    ...picture,
    alt: picture.alt || `生成的图片${pictures.length > 1 ? ` ${index + 1}` : ''}`,
  }))
  const items = named.map(({ url, alt }) => ({ url, fileName: alt }))
  return named.map((picture, index) => (
    <ImageTile key={picture.url || index} image={picture} onOpen={() => showPictures(items, index)} />
  ))
}

type Progress = 'loading' | 'there' | 'failed'

function ImageTile({ image: { url, alt }, onOpen }: { image: ChatPicture; onOpen: () => void }) {
  const [attempt, setAttempt] = useState(0)
  const [progress, setProgress] = useState<Progress>('loading')
  const save = (): void => void savePicture(url, alt).catch(({ message }: Error) => editorMessage.error(message))
  const tryAgain = (): void => {
    setProgress('loading')
    setAttempt(attempt + 1)
  }
  return (
    <figure className={css.picture}>
      <figcaption>
        {alt}
        {progress === 'there' && <IconButton icon="download" label="下载" onClick={save} />}
      </figcaption>
      {progress === 'failed' ? (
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
            src={url}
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
