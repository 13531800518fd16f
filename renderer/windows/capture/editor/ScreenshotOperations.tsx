/*
 * Renders the bar of buttons for a selected region and hands each click to a callback in its
 * props. It keeps no state of its own: the edit flag, the pen and `canUndo` come from the caller,
 * so a click changes the bar only once new props arrive. Outside editing the bar offers the
 * questions, the way into editing and the copy; while editing, `MarkTools` takes their place and
 * `PenChoice` adds a second row. After rendering, the bar is measured and moved to where
 * `placeToolbar` puts it.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import type { CaptureAskOptions } from '../../../../shared/channels/capture'
import type { IconName } from '../../../shell/ui/marks/Icon'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import css from './editor.module.css'
import { SCREENSHOT_LANG as texts } from './labels'
import type { Tool } from './marks'
import { placeToolbar, type Region, type Size } from './region'

/**
 * A type added to `CaptureAskOptions` is accepted here at once, but it gets a button only when
 * `actions` lists it, too.
 */
export type CaptureAction = 'copy' | 'save' | Exclude<CaptureAskOptions['type'], 'OPERATION_CLIENT'>

export interface Pen {
  tool: Tool
  colour: string
  size: number
}

const actions: readonly [CaptureAction, string][] = [
  ['OPERATION_ASK', texts.operation_ask_title],
  ['OPERATION_OCR', texts.operation_ocr_title],
  ['OPERATION_TRANSLATE', texts.operation_translate_title],
  ['OPERATION_ANALYSIS', texts.operation_analysis_title],
]
const tools: readonly [Tool, IconName, string][] = [
  ['rectangle', 'rectangle', texts.operation_rectangle_title],
  ['ellipse', 'ellipse', texts.operation_ellipse_title],
  ['arrow', 'arrow', texts.operation_arrow_title],
  ['brush', 'brush', texts.operation_brush_title],
  ['text', 'text', texts.operation_text_title],
  ['mosaic', 'mosaic', texts.operation_mosaic_title],
]
/**
 * The number becomes the `size` of a mark and sets more than its lines: 2, 4 and 7 give texts of
 * 16, 22 and 31 pixels and mosaic blocks of 8, 16 and 28.
 */
const sizes: readonly [number, string][] = [
  [2, '细'],
  [4, '中'],
  [7, '粗'],
]
/** They stay the same in every theme: the picture does, too. */
const colours: readonly [string, string][] = [
  ['#e5383b', '红色'],
  ['#f5a300', '黄色'],
  ['#1f9d61', '绿色'],
  ['#2b6de5', '蓝色'],
  ['#141414', '黑色'],
  ['#ffffff', '白色'],
]
/**
 * Its colour and size must be found in the lists above, or no button of that row would show as
 * pressed at the start.
 */
export const FIRST_PEN: Pen = { tool: 'rectangle', colour: colours[0]![0], size: 4 }

interface OperationsProps {
  region: Region
  screen: Size
  /** The user draws on the region. */
  editFlag: boolean
  setEditFlag: (on: boolean) => void
  pen: Pen
  /**
   * Gets only the field that changed, so the receiver has to merge it into the present pen.
   */
  onPen: (change: Partial<Pen>) => void
  canUndo: boolean
  onUndo: () => void
  onAction: (action: CaptureAction) => void
  onCancel: () => void
}

/** What can be done with the selected region. */
export function ScreenshotOperations(props: OperationsProps) {
  const { region, screen, editFlag, setEditFlag, onAction } = props
  const toolbar = useRef<HTMLDivElement>(null)
  // its own size decides where it fits
  useLayoutEffect(() => {
    // Layout sizes leave a translation out, so the bar can be measured while it still stands at
    // its former place.
    const { offsetWidth: width, offsetHeight: height, style } = toolbar.current!
    const { x, y } = placeToolbar(region, { width, height }, screen)
    // Written straight to the element, since a state set here would cause another render each
    // time. The effect has no dependency list because the second row, other titles or another
    // region change the result, and it runs before the browser paints, so the bar isn't seen
    // jumping.
    style.translate = `${x}px ${y}px`
  })
  // Presses and double clicks end here, so React handlers on the elements around the bar don't
  // take them for their own.
  return (
    <div
      ref={toolbar}
      className={css.toolbar}
      onPointerDown={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.preventDefault()}
    >
      <div role="toolbar" aria-label={editFlag ? texts.operation_edit_title : '截图'} className={css.row}>
        {editFlag ? (
          <MarkTools {...props} />
        ) : (
          <>
            {actions.map(([action, title]) => (
              <Word key={action} onClick={() => onAction(action)}>
                {title}
              </Word>
            ))}
            <i className={css.divider} />
            <Word onClick={() => setEditFlag(true)}>{texts.operation_edit_title}</Word>
            <Word onClick={() => onAction('copy')}>{texts.operation_ok_title}</Word>
          </>
        )}
        <IconButton icon="close" label="取消" size={32} onClick={props.onCancel} />
      </div>
      {editFlag && <PenChoice {...props} />}
    </div>
  )
}

const Word = ({ children, onClick }: { children: ReactNode; onClick: () => void }) => (
  <button type="button" className={css.word} onClick={onClick}>
    {children}
  </button>
)

/**
 * Leaving the editing only clears the flag; the marks aren't touched here. Saving is offered in
 * this row alone, copying in both.
 */
const MarkTools = ({ pen, onPen, canUndo, onUndo, setEditFlag, onAction }: OperationsProps) => (
  <>
    {tools.map(([tool, icon, title]) => (
      <IconButton
        key={tool}
        icon={icon}
        label={title}
        size={32}
        pressed={pen.tool === tool}
        onClick={() => onPen({ tool })}
      />
    ))}
    <i className={css.divider} />
    <IconButton icon="undo" label={texts.operation_undo_title} size={32} disabled={!canUndo} onClick={onUndo} />
    <Word onClick={() => setEditFlag(false)}>{texts.operation_redo_title}</Word>
    <Word onClick={() => onAction('save')}>{texts.operation_save_title}</Word>
    <Word onClick={() => onAction('copy')}>{texts.operation_ok_title}</Word>
  </>
)

/**
 * The dots are 4 pixels wider than the lines they stand for (6, 8 and 11), so that the thinnest
 * can still be seen. A mosaic takes its colours from the picture, so the colours are left out for
 * it, while the pen keeps the one it had.
 */
const PenChoice = ({ pen, onPen }: OperationsProps) => (
  <div className={css.row} role="group" aria-label="粗细和颜色">
    {sizes.map(([size, name]) => (
      <button
        key={size}
        type="button"
        className={css.choice}
        aria-label={name}
        title={name}
        aria-pressed={pen.size === size}
        onClick={() => onPen({ size })}
      >
        <i style={{ width: size + 4, height: size + 4, background: 'currentColor' }} />
      </button>
    ))}
    {pen.tool !== 'mosaic' && (
      <>
        <i className={css.divider} />
        {colours.map(([colour, name]) => (
          <button
            key={colour}
            type="button"
            className={css.choice}
            aria-label={name}
            title={name}
            aria-pressed={pen.colour === colour}
            onClick={() => onPen({ colour })}
          >
            <i style={{ width: 16, height: 16, background: colour }} />
          </button>
        ))}
      </>
    )}
  </div>
)
