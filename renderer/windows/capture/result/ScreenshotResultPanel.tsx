/*
 * Shows in a small window what the service answers about a captured region. `useResult` sends the
 * request and supplies the state; the panel turns it into loading rows, a picture, a text or a
 * reason for failure. The footer appears once loading is over and offers either another try or
 * going on with the text.
 */
import { Button } from 'antd'
import { isAnsweringAnywhere, tellAnswering } from '../../../conversationList'
import { copyWhole } from '../../../markdown'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import { SmallWindow } from '../../../shell/ui/floating/SmallWindow'
import css from './ScreenshotResultPanel.module.css'
import { type ResultType, useResult } from './useResult'

/**
 * The `Record` makes the compiler ask for a title as soon as `ResultType` gets another member.
 */
const SCREENSHOT_OPERATION_TITLES: Record<ResultType, string> = {
  OPERATION_OCR: '提取',
  OPERATION_TRANSLATE: '翻译',
  OPERATION_ANALYSIS: '理解',
}

interface ResultPanelProps {
  screenOperationType: ResultType
  /** The region as a PNG. */
  screenData: Uint8Array<ArrayBuffer>
  onAsk: (text: string) => void
  onOpenImage: (address: string) => void
  onClose: () => void
}

/** What a region says, in other words or in another language. */
export function ScreenshotResultPanel(props: ResultPanelProps) {
  const { screenOperationType: type, screenData, onAsk, onOpenImage, onClose } = props
  // The request starts anew whenever `screenData` is another array, even one with equal bytes, so
  // the caller must pass the same object on each render.
  const { loading, text, image, failed, retry } = useResult(type, screenData)
  const isTranslation = type === 'OPERATION_TRANSLATE'
  const askAgain = async (): Promise<void> => {
    // Looked up at the click, since an answer may have begun after the last render. While one is
    // running the text isn't handed over, and the panel stays as it is.
    if (await isAnsweringAnywhere()) tellAnswering()
    else onAsk(text)
  }
  const title = SCREENSHOT_OPERATION_TITLES[type]
  // For a translated picture the text is its `alt` and also what the button copies. After a
  // failure the text is the reason, so copying and asking aren't offered.
  return (
    <SmallWindow label={title} header={<PanelHeader title={title} draggable onClose={onClose} />} onClose={onClose}>
      <div className={css.body} tabIndex={0} role="group" aria-label="结果" aria-busy={loading}>
        {loading && <LoadingRows count={4} label="正在识别" />}
        {image ? (
          <button type="button" className={css.picture} title="查看大图" onClick={() => onOpenImage(image)}>
            <img src={image} alt={text} />
          </button>
        ) : (
          <p role={failed ? 'alert' : undefined}>{text}</p>
        )}
      </div>
      {!loading && (
        <footer className={css.footer}>
          {failed ? (
            <Button size="small" onClick={retry}>
              重试
            </Button>
          ) : (
            <>
              <IconButton icon="chat" label="继续提问" onClick={() => void askAgain()} />
              <Button size="small" onClick={() => copyWhole(text, isTranslation ? '提取成功' : '复制成功')}>
                {isTranslation ? '提取' : '复制'}
              </Button>
            </>
          )}
        </footer>
      )}
    </SmallWindow>
  )
}
