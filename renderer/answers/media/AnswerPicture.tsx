import { Button } from 'antd'
import { type ReactNode, useState } from 'react'
import { showPictures } from '../../preview'

interface AnswerPictureProps {
  address: string
  /** For the viewer that shows it large. */
  name: string
  className?: string
  /** Drawn over it once its size is known, in its own pixels. */
  children?: (size: { width: number; height: number }) => ReactNode
}

/** A picture that opens large when it is pressed; one that didn't load can be tried again. */
export function AnswerPicture({ address, name, className, children }: AnswerPictureProps) {
  const [attempt, setAttempt] = useState(0)
  const [failed, setFailed] = useState(-1)
  const [size, setSize] = useState<{ width: number; height: number }>()
  if (failed === attempt) {
    return (
      <p role="alert">
        图片没能打开{' '}
        <Button size="small" onClick={() => setAttempt(attempt + 1)}>
          重试
        </Button>
      </p>
    )
  }
  return (
    <button
      type="button"
      aria-label="放大图片"
      className={className}
      onClick={() => showPictures([{ url: address, fileName: name }])}
    >
      <img
        key={attempt}
        src={address}
        alt=""
        onLoad={({ currentTarget }) =>
          setSize({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight })
        }
        onError={() => setFailed(attempt)}
      />
      {size && children?.(size)}
    </button>
  )
}
