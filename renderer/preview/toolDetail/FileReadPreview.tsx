/*
 * Shows a file that a tool read: path and line count first, then either its text or, for binary
 * content, a notice with an optional button. The text may carry its own line numbers, which are
 * split off and drawn beside the lines.
 */
import { Button } from 'antd'
import { clipBlock } from '../../shell/texts/clip'
import css from './ToolDetail.module.css'
import type { FileReadInfo, ToolPreview } from './toolPreview'

/** A file that a tool read: its lines, or the way to see it as it looks. */
export function FileReadPreview({ preview: { fileRead } }: { preview: ToolPreview }) {
  if (!fileRead) return null
  const { path, lines, isBinary } = fileRead
  // The count is of unknown type: 0 is shown, while null, an object or an empty string leaves it
  // out.
  const hasLines = typeof lines === 'number' || (typeof lines === 'string' && lines !== '')
  return (
    <>
      <div className={css.overview}>
        <h3>文件读取</h3>
        <p>
          {path || '未返回文件路径'}
          {hasLines && ` · ${lines} 行`}
        </p>
      </div>
      {isBinary ? <BinaryFile file={fileRead} /> : <TextFile content={fileRead.content} />}
    </>
  )
}

const BinaryFile = ({ file: { ext, binaryReason, openFile } }: { file: FileReadInfo }) => (
  <div className={css.binary}>
    <span aria-hidden="true">{ext.toUpperCase().slice(0, 4)}</span>
    <h3>二进制文件不能按文本预览</h3>
    <p>{binaryReason || '文件内容不是 UTF-8 文本，已停止展示原始读取结果，避免出现乱码。'}</p>
    {openFile && <Button onClick={openFile}>打开文件预览</Button>}
  </div>
)

/**
 * One space after the bar belongs to the prefix; further ones are the line's own indentation.
 */
const NUMBERED = /^\s*(\d+)\| ?(.*)$/

export function readLines(content: string): { number: string; text: string }[] {
  return content.split(/\r?\n/).map((line, index) => {
    // Without a prefix the defaults apply: the position counted from 1, and the whole line. For
    // `13|` the text matches as empty, which isn't undefined, so it stays empty.
    const [, number = String(index + 1), text = line] = NUMBERED.exec(line) ?? []
    return { number, text }
  })
}

function TextFile({ content }: { content: string }) {
  const shown = clipBlock(content, 5200)
  if (!shown) return <p className={css.note}>文件已读取，本次没有返回可展示的正文内容。</p>
  return (
    <section className={css.block}>
      <header>
        <h3>内容预览</h3>
        <span>text</span>
      </header>
      <ol className={css.lines}>
        {readLines(shown).map(({ number, text }, index) => (
          <li key={index} data-number={number}>
            {text || ' '}
          </li>
        ))}
      </ol>
    </section>
  )
}
