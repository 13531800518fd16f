/*
 * Leads a photo from the event bus to a picture in the draft. The photo is decoded and shown, then
 * stored upright and searched for problems, whose places appear as buttons; clicking one makes it
 * the frame, which ImageClip adjusts and confirm cuts out, stores and puts into the draft. The
 * visible step is derived from the state by stepOf. Since each stage is asynchronous, results are
 * compared with the turn counter, which a new photo, closing and unmounting all raise.
 */
import { Button, Modal } from 'antd'
import { useEffect, useReducer, useRef, useState } from 'react'
import { getMathProblemOcrInfo, openDraft } from '../../../conversation'
import { eventBus } from '../../../shell/eventBus'
import { tellFailure } from '../../../shell/tellFailure'
import { storePicture } from '../../../uploads'
import { chooseProblemPhoto } from './chooseProblemPhoto'
import { cutOut } from './cutOut'
import { type Frame, ratioOf, type Size } from './frame'
import { ImageClip } from './ImageClip'
import css from './math.module.css'
import { uprightPhoto } from './uprightPhoto'

interface Photo {
  image: HTMLImageElement
  /** As it is shown. */
  size: Size
}

interface State {
  photo?: Photo
  /** Undefined while the service looks for them. */
  problems?: Frame[]
  frame?: Frame
}

const hints = {
  searching: '正在识别题目',
  choosing: '点击上方白框，选择想要解答的题目',
  adjusting: '拖动四角，调整框选范围',
  empty: '未识别到题目，请重新上传',
}

/**
 * The frame is tested first, because the problems stay in the state while one is adjusted. That is
 * why clearing the frame alone leads back to choosing, without another search.
 */
function stepOf({ problems, frame }: State): keyof typeof hints {
  if (frame) return 'adjusting'
  if (!problems) return 'searching'
  return problems.length > 0 ? 'choosing' : 'empty'
}

interface MathProblemUploadProps {
  /** The problem goes with the next question. */
  onAdded: () => void
  /** Its dialog is gone, and the focus with it. */
  onClosed: () => void
}

/** Cuts one problem out of a photo of an exercise sheet. Photos come by the page's events, however they were taken. */
export function MathProblemUpload({ onAdded, onClosed }: MathProblemUploadProps) {
  const [isOpen, setOpen] = useState(false)
  const [isStoring, setStoring] = useState(false)
  // A key given as undefined overwrites the former value, which is how a new photo or a new choice
  // clears fields; a key left out keeps it.
  const [state, change] = useReducer((before: State, next: Partial<State>): State => ({ ...before, ...next }), {})
  /** Raised by every photo: what is found in a former one is dropped. */
  const turn = useRef(0)
  /** Of the question that the photo was chosen for. */
  const draft = useRef(openDraft())

  useEffect(() => {
    const turns = turn
    const end = eventBus.on('drag-upload-image-for-math', async (file) => {
      if (openDraft().pictures.refuseMore()) return
      // Kept until confirm, so the picture goes to this draft even if another one is open by then.
      draft.current = openDraft()
      const own = ++turns.current
      change({ photo: undefined, problems: undefined, frame: undefined })
      setOpen(true)
      try {
        const photo = await readPhoto(file)
        if (own !== turns.current) return
        // Shown before the search ends, so the user sees the photo meanwhile.
        change({ photo })
        const problems = await findProblems(file, photo)
        if (own === turns.current) change({ problems })
      } catch (error) {
        if (own !== turns.current) return
        console.warn('The photo can not be used', error)
        tellFailure(error, '上传失败，请重试')
        // An empty list ends the searching step and offers another upload. A failed recognition
        // doesn't come this way: findProblems turns it into an empty list itself.
        change({ problems: [] })
      }
    })
    return () => {
      turns.current++
      end()
    }
  }, [])

  const close = (): void => {
    turn.current++
    setOpen(false)
  }
  const confirm = async (): Promise<void> => {
    const { photo, frame } = state
    const { pictures } = draft.current
    // Enter on the canvas calls this too, without passing the button and its loading state, so
    // isStoring has to be checked here.
    if (!photo || !frame || isStoring || pictures.refuseMore()) return
    const own = turn.current
    setStoring(true)
    try {
      const file = await cutOut(photo.image, photo.size, frame)
      const fileUrl = await storePicture(file)
      // Closing the dialog while the picture is being stored raises the turn, and the picture is
      // then not added.
      if (own !== turn.current) return
      pictures.put([{ name: file.name, stored: fileUrl, status: 'ready' }])
      close()
      onAdded()
    } catch (error) {
      console.warn('The problem was not stored', error)
      tellFailure(error, '上传失败，请重试')
    } finally {
      setStoring(false)
    }
  }

  const step = stepOf(state)
  const { photo, problems = [], frame } = state
  return (
    <Modal
      open={isOpen}
      title="选择题目"
      width={848}
      centered
      closable={{ 'aria-label': '关闭' }}
      onCancel={close}
      afterClose={onClosed}
      footer={
        <div className={css.footer}>
          {step === 'adjusting' && <Button onClick={() => change({ frame: undefined })}>重新选题</Button>}
          <span role="status">{hints[step]}</span>
          {step === 'adjusting' && (
            <Button type="primary" loading={isStoring} onClick={() => void confirm()}>
              确定
            </Button>
          )}
          {step === 'empty' && (
            <Button type="primary" onClick={() => void chooseProblemPhoto()}>
              重新上传
            </Button>
          )}
        </div>
      }
    >
      <div className={css.area}>
        {photo && (
          <div className={css.sheet}>
            <ImageClip
              photo={photo.image}
              size={photo.size}
              frame={frame}
              onChange={(next) => change({ frame: next })}
              onConfirm={() => void confirm()}
            />
            {!frame &&
              problems.map((problem, index) => (
                <button
                  key={index}
                  type="button"
                  className={css.problem}
                  aria-label={`第 ${index + 1} 题`}
                  style={placeOf(problem, photo.size)}
                  onClick={() => change({ frame: problem })}
                />
              ))}
          </div>
        )}
      </div>
    </Modal>
  )
}

async function readPhoto(file: File): Promise<Photo> {
  const image = new Image()
  const address = URL.createObjectURL(file)
  try {
    image.src = address
    await image.decode()
  } finally {
    // The image is decoded by now or has failed, so the address is no longer needed in either
    // case.
    URL.revokeObjectURL(address)
  }
  const ratio = ratioOf({ width: image.naturalWidth, height: image.naturalHeight })
  // A photo of 1600 by 1200 has the ratio 0.5 and is shown as 800 by 600; one with both sides up
  // to 800 keeps its size.
  const size = { width: Math.round(image.naturalWidth * ratio), height: Math.round(image.naturalHeight * ratio) }
  return { image, size }
}

/** The service gets the photo in its full size; the frames are for the one that is shown. */
async function findProblems(file: File, { image, size }: Photo): Promise<Frame[]> {
  const address = await storePicture(await uprightPhoto(file, image))
  // Takes the places from full-size pixels to shown ones. With 1600 pixels shown as 800, a problem
  // from 200 to 600 gets x 100 and dx 200.
  const ratio = size.width / image.naturalWidth
  const found = await getMathProblemOcrInfo(address).catch((error: unknown) => {
    console.warn('The problems were not recognised', error)
    return undefined
  })
  return (found?.blockList ?? []).map(({ x, y }) => {
    // Missing coordinates become NaN, which survives the arithmetic below and is caught by the
    // finite check.
    const [left = NaN, right = NaN, top = NaN, bottom = NaN] = [x?.[0], x?.[1], y?.[0], y?.[3]]
    const frame = {
      x: left * ratio,
      y: top * ratio,
      dx: Math.abs(right - left) * ratio,
      dy: Math.abs(bottom - top) * ratio,
    }
    // A block without usable coordinates still gets a small frame near the corner, so it can be
    // chosen and then dragged into place.
    return Object.values(frame).every(Number.isFinite) ? frame : { x: 10, y: 10, dx: 10, dy: 10 }
  })
}

/**
 * Percentages keep the buttons over their problems at whatever size the sheet is laid out: x 100
 * of 800 is 12.5%.
 */
const share = (part: number, whole: number): string => `${(part / whole) * 100}%`
const placeOf = ({ x, y, dx, dy }: Frame, { width, height }: Size) => ({
  left: share(x, width),
  top: share(y, height),
  width: share(dx, width),
  height: share(dy, height),
})
