/*
 * Renders the buttons for the picture at the start of the selection: hand it to the assistant,
 * resize it, download it or delete it. A picture that is held back gets the delete button alone.
 * The state of the resize button and the download read the node's attributes through `imageOf`,
 * while the hand-over takes the picture and the text around it from the editor's `imageContext`
 * storage. Resizing is only switched on here, by setting an attribute of the node.
 */
import { editorMessage } from '../../service/editorMessage'
import { savePicture } from '../../../preview'
import { useEditorAI } from '../ai/EditorAIProvider'
import { contextOf } from '../instanceContext'
import { useEditorValue } from '../useEditorValue'
import { run } from '../toolbar/run'
import { Separator, ToolbarButton } from '../toolbar/ToolbarButton'
import type { ToolProps } from '../toolbar/FormatButtons'
import { isHeld } from './heldPictures'

interface ImageAttributes {
  src: string | null
  originalSrc: string | null
  alt: string | null
  title: string | null
  width: number | null
  height: number | null
  resizeMode: string
}

/** What can be done with the selected picture. */
export function ImageTools({ editor, buttonSize }: ToolProps) {
  // All hooks stand before the early return for held pictures, since React needs the same hooks in
  // each render.
  const hasAssistant = useEditorAI() !== undefined
  const isResizing = useEditorValue(editor, () => imageOf({ editor })?.resizeMode === 'resizing')
  const isHeldBack = useEditorValue(editor, () => isHeld(imageOf({ editor })))
  const tool = { editor, buttonSize }
  const remove = (
    <ToolbarButton
      icon="trash"
      title="删除图片"
      buttonSize={buttonSize}
      onClick={() => run(editor, (chain) => chain.deleteSelection())}
    />
  )
  // the other tools would load it
  if (isHeldBack) return remove
  return (
    <>
      {hasAssistant && (
        <>
          <ToolbarButton
            icon="lightning"
            title="提交图片到AI"
            buttonSize={buttonSize}
            onClick={() => submitToAI(tool)}
          />
          <Separator />
        </>
      )}
      <ToolbarButton
        icon="resize"
        title={isResizing ? '拖动手柄调整大小（点击空白处完成）' : '缩放图片'}
        buttonSize={buttonSize}
        isActive={isResizing}
        onClick={() => run(editor, (chain) => chain.enterImageResizeMode())}
      />
      <ToolbarButton icon="download" title="下载图片" buttonSize={buttonSize} onClick={() => void download(tool)} />
      {remove}
    </>
  )
}

/**
 * For a selected picture, the node after the selection's start is the picture itself. The cast
 * checks nothing: other nodes give attributes without `src`, and the end of a parent gives
 * undefined.
 */
const imageOf = ({ editor }: ToolProps): ImageAttributes | undefined =>
  editor.state.doc.nodeAt(editor.state.selection.from)?.attrs as ImageAttributes | undefined

function submitToAI({ editor }: ToolProps): void {
  const context = editor.storage.imageContext.getImageContext()
  if (!context) return void editorMessage.warning('请先选择一张图片')
  const { imageSrc: src, imageAlt: alt, contextBefore, contextAfter, imageNode } = context
  if (!src) return void editorMessage.error('图片地址无效')
  const { title, width, height } = imageNode.attrs as ImageAttributes
  const picture = { src, alt, title: title ?? '', width, height, contextBefore, contextAfter }
  // `onAction` is optional, so without a host that supplies it the press has no effect.
  void contextOf(editor).get().onAction?.('submit_image_to_ai', picture)
}

/**
 * Prefers the uploaded address to the scaled one. `||` also passes over an empty alt or title, so
 * the name is never empty.
 */
async function download(tool: ToolProps): Promise<void> {
  const { src, originalSrc, alt, title } = imageOf(tool) ?? {}
  const address = originalSrc || src
  if (!address) return void editorMessage.error('图片地址无效')
  const name = alt || title || `image-${Date.now()}`
  await savePicture(address, name).catch(() => editorMessage.error('下载失败，请重试'))
}
