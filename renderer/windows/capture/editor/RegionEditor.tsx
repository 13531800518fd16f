/*
 * Lets the user select a region of the frozen screen, move and pull it, and draw marks inside it.
 * Every drag goes through begin, follow and end: a press decides what the movement does, and end
 * keeps or drops the outcome. A mark in progress is a draft and reaches the stored marks when the
 * drag or the typing ends. Regions, marks and pointer are in logical pixels, and scale turns them
 * into picture pixels for drawing and handing over. With editFlag set, presses inside the region
 * concern marks; without it, they move the region.
 */
import { type PointerEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { composeRegion, drawMarks } from './drawMarks'
import css from './editor.module.css'
import { Magnifier } from './Magnifier'
import { fontOf, gripsOf, hits, isVisible, type Mark, moveMark, pullMark } from './marks'
import { EDGES, type Edge, moveRegion, type Point, pullRegion, type Region, type Size, spanRegion } from './region'
import { type CaptureAction, FIRST_PEN, type Pen, ScreenshotOperations } from './ScreenshotOperations'
import { useMarks } from './useMarks'

interface RegionEditorProps {
  /** The frozen screen, in its own pixels. */
  picture: ImageBitmap
  /** In logical pixels. */
  screen: Size
  /** @param image the region with its marks, as a PNG */
  onAction: (action: CaptureAction, image: Uint8Array<ArrayBuffer>, region: Region) => void
  onCancel: () => void
}

/** What the pressed pointer does until it is released. */
interface Drag {
  /** Answers the mark that is changed, if it is one. */
  move: (to: Point) => Mark | void
  /** As the last movement left it: the drawn state may be a movement behind. */
  mark?: Mark
}

/**
 * In logical pixels, for width and height alike.
 */
const SMALLEST = 3
const STEPS: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/**
 * Outside the component, so that ids stay unique when a new editor replaces this one.
 */
let lastId = 0

/** Selects a region of a picture and draws on it. */
export function RegionEditor({ picture, screen, onAction, onCancel }: RegionEditorProps) {
  const [region, setRegion] = useState<Region>()
  const [editFlag, setEditFlag] = useState(false)
  const [pen, setPen] = useState(FIRST_PEN)
  const marks = useMarks()
  /** A mark that is being drawn, moved or written. */
  const [draft, setDraft] = useState<Mark>()
  const [isDragging, setDragging] = useState(false)
  const drag = useRef<Drag>(null)
  const surface = useRef<HTMLDivElement>(null)
  const scale = picture.width / screen.width
  // A written mark that is being moved is a draft, too, but needs no text field.
  const isTyping = draft?.tool === 'text' && !isDragging

  // The draft stands in for the stored mark with its id, which would otherwise show twice. While
  // it is typed, the text field shows it instead of the canvas.
  const shown = marks.marks.filter(({ id }) => id !== draft?.id)
  if (draft && !isTyping) shown.push(draft)

  const begin = (event: PointerEvent, move: Drag['move']): void => {
    drag.current = { move }
    setDragging(true)
    // Movements keep coming to the surface even when the pointer leaves it or crosses the toolbar.
    surface.current?.setPointerCapture(event.pointerId)
  }
  const follow = ({ clientX: x, clientY: y }: PointerEvent): void => {
    const { current } = drag
    if (!current) return
    const mark = current.move({ x, y })
    // Moving or pulling the region answers no mark, as its move sets the region itself.
    if (!mark) return
    current.mark = mark
    setDraft(mark)
  }
  const end = (): void => {
    const { current } = drag
    if (!current) return
    drag.current = null
    setDragging(false)
    // Without a movement there is no mark: a click on a mark selects it but stores nothing.
    if (current.mark) {
      setDraft(undefined)
      if (isVisible(current.mark)) marks.put(current.mark)
    }
    // a click selects nothing
    setRegion((now) => (now && now.width >= SMALLEST && now.height >= SMALLEST ? now : undefined))
  }

  const change = (mark: Mark, event: PointerEvent, changed: (to: Point) => Mark): void => {
    marks.select(mark.id)
    begin(event, changed)
  }
  const draw = (event: PointerEvent, from: Point): void => {
    const mark: Mark = { ...pen, id: ++lastId, points: [from, from] }
    marks.select()
    if (pen.tool === 'text') {
      event.preventDefault() // the new field keeps the focus
      // The room is what is left up to the region's right edge: for a region from 40 to 140 and a
      // press at 120 it is 20.
      return setDraft({ ...mark, points: [from], text: '', room: region && region.x + region.width - from.x })
    }
    // A brush keeps all points of its way, copied for each draft because the way goes on growing;
    // the other tools keep the start and the latest point.
    const way = [from]
    begin(event, (to) => {
      way.push(to)
      return { ...mark, points: pen.tool === 'brush' ? [...way] : [from, to] }
    })
  }
  const handlePress = (event: PointerEvent): void => {
    // While a text is typed, a press starts nothing here; the field's loss of focus finishes the
    // text.
    if (event.button !== 0 || isTyping) return
    const from = { x: event.clientX, y: event.clientY }
    const isInside = region && spanContains(region, from)
    if (editFlag && isInside) {
      // Where several marks are hit, the last in the list is taken.
      const mark = marks.marks.findLast((one) => hits(one, from, pen.tool))
      if (mark) change(mark, event, (to) => moveMark(mark, to.x - from.x, to.y - from.y))
      else draw(event, from)
    } else if (isInside) {
      // Region and start are those of the press, so each movement applies the whole distance anew:
      // at 10 and then 20 to the right, the region ends 20 further, not 30.
      begin(event, (to) => setRegion(moveRegion(region, to.x - from.x, to.y - from.y, screen)))
    } else if (!editFlag) begin(event, (to) => setRegion(spanRegion(from, to, screen)))
  }
  const pull = (event: PointerEvent, edge: Edge): void => {
    // Otherwise the surface would handle the press as well and replace this drag by its own.
    event.stopPropagation()
    if (region) begin(event, (to) => setRegion(pullRegion(region, edge, to, screen)))
  }

  // A text that was emptied is removed if it had been stored before; a new one simply vanishes.
  const finishText = (): void => {
    setDraft(undefined)
    if (draft && isVisible(draft)) marks.put(draft)
    else if (draft && marks.marks.some(({ id }) => id === draft.id)) marks.remove(draft.id)
  }
  const handleDoubleClick = ({ clientX: x, clientY: y }: { clientX: number; clientY: number }): void => {
    // When marking, a double click on a text opens it for writing again; otherwise one inside the
    // region copies it.
    const text = marks.marks.findLast((mark) => mark.tool === 'text' && hits(mark, { x, y }, 'text'))
    if (editFlag && text) setDraft(text)
    else if (!editFlag && region && spanContains(region, { x, y })) void act('copy')
  }
  const handlePen = (wanted: Partial<Pen>): void => {
    setPen({ ...pen, ...wanted })
    const mark = marks.marks.find(({ id }) => id === marks.selected)
    // A new colour or the like also changes the selected mark, whereas choosing a tool ends the
    // selection.
    if (mark && !wanted.tool) marks.put({ ...mark, ...wanted })
    else marks.select()
  }

  const act = async (action: CaptureAction): Promise<void> => {
    // Takes the stored marks, not the draft. A text still being typed is among them because
    // pressing a button first takes the focus from the field, which stores it.
    if (region) onAction(action, await composeRegion(picture, region, marks.marks, scale), region)
  }
  // Sees the state of the latest render, though the listener is added just once.
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, target } = event
    // Keys in the text field belong to the text, including undo, copy and the arrows.
    if (target instanceof HTMLTextAreaElement) return
    const command = (ctrlKey || metaKey) && key.toLowerCase()
    const step = STEPS[key]
    if (command === 'z') marks.undo()
    else if (command === 'a') setRegion({ x: 0, y: 0, ...screen })
    else if (command === 'c' || (key === 'Enter' && !(target instanceof HTMLButtonElement))) void act('copy')
    else if (/^(Delete|Backspace)$/.test(key) && marks.selected !== undefined) marks.remove(marks.selected)
    else if (step && region) {
      const [right, down] = step
      // With Shift, the lower right corner is pulled: for a region at 40, 30 of 100 by 70, the
      // right arrow aims it at 141, 100. Without Shift, the whole region moves by one.
      const corner = { x: region.x + region.width + right, y: region.y + region.height + down }
      setRegion(shiftKey ? pullRegion(region, 'se', corner, screen) : moveRegion(region, right, down, screen))
    } else return
    // Reached just for keys that were used; all others returned above and keep their usual effect.
    event.preventDefault()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent): void => handleKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])

  // The grips are hidden during a drag, when the stored mark is behind the draft.
  const selected = editFlag && !isDragging ? marks.marks.find(({ id }) => id === marks.selected) : undefined
  return (
    <div
      ref={surface}
      className={css.surface}
      data-marking={editFlag}
      onPointerDown={handlePress}
      onPointerMove={follow}
      onPointerUp={end}
      onPointerCancel={end}
      onDoubleClick={handleDoubleClick}
      onContextMenu={(event) => event.preventDefault()}
    >
      <Picture picture={picture} marks={shown} region={region} scale={scale} />
      {region ? (
        <div className={css.region} style={styleOf(region)}>
          <output className={css.size} data-inside={region.y < 28}>
            {Math.round(region.width * scale)} × {Math.round(region.height * scale)}
          </output>
          {EDGES.map((edge) => (
            <i key={edge} className={css.edge} data-edge={edge} onPointerDown={(event) => pull(event, edge)} />
          ))}
        </div>
      ) : (
        <div className={css.dim} />
      )}
      {selected &&
        gripsOf(selected).map(({ x, y }, index) => (
          <i
            key={index}
            className={css.grip}
            style={{ left: x, top: y }}
            onPointerDown={(event) => {
              event.stopPropagation()
              // Pulls the mark as it was at the press, so each movement starts from the same
              // shape.
              change(selected, event, (to) => pullMark(selected, index, to))
            }}
          />
        ))}
      {isTyping && draft && (
        <textarea
          autoFocus
          className={css.typing}
          aria-label="标记文字"
          style={{
            left: draft.points[0]!.x,
            top: draft.points[0]!.y,
            color: draft.colour,
            font: fontOf(draft),
            maxWidth: draft.room,
          }}
          value={draft.text}
          onChange={({ target }) => setDraft({ ...draft, text: target.value })}
          onPointerDown={(event) => event.stopPropagation()}
          onBlur={finishText}
        />
      )}
      {(!region || isDragging) && !editFlag && <Magnifier picture={picture} screen={screen} />}
      {region && !(isDragging && !editFlag) && (
        <ScreenshotOperations
          region={region}
          screen={screen}
          editFlag={editFlag}
          setEditFlag={(on) => {
            // The selection ends with every change of the mode, so no grips remain from before.
            marks.select()
            setEditFlag(on)
          }}
          pen={pen}
          onPen={handlePen}
          canUndo={marks.canUndo}
          onUndo={marks.undo}
          onAction={(action) => void act(action)}
          onCancel={onCancel}
        />
      )}
    </div>
  )
}

/**
 * The left and upper edges belong to the region, the right and lower ones don't: from 40 with a
 * width of 100, 40 is inside and 140 is not.
 */
const spanContains = ({ x, y, width, height }: Region, point: Point): boolean =>
  point.x >= x && point.x < x + width && point.y >= y && point.y < y + height

const styleOf = ({ x, y, width, height }: Region) => ({ left: x, top: y, width, height })

interface PictureProps {
  picture: ImageBitmap
  marks: readonly Mark[]
  region: Region | undefined
  scale: number
}

function Picture({ picture, marks, region, scale }: PictureProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  // without marks, a moving region changes nothing here
  const clip = marks.length > 0 ? region : undefined
  // Runs before the browser paints, so a canvas without its picture is never seen.
  useLayoutEffect(() => {
    const context = canvas.current!.getContext('2d')!
    // Covers the marks of the last drawing, too.
    context.drawImage(picture, 0, 0)
    if (!clip) return
    // The scale and the clip would otherwise remain on the context and spoil the next drawing of
    // the picture.
    context.save()
    context.scale(scale, scale)
    context.beginPath()
    context.rect(clip.x, clip.y, clip.width, clip.height)
    // Marks may reach beyond the region, but show only inside it.
    context.clip()
    drawMarks(context, picture, marks, scale)
    context.restore()
  }, [picture, marks, clip, scale])
  return <canvas ref={canvas} className={css.picture} width={picture.width} height={picture.height} />
}
