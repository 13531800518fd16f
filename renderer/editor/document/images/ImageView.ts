/*
 * Keeps the DOM of one picture in step with its node. Each change of the node comes in through
 * `update` and ends in `draw`, which shows either a placeholder or the image and starts or ends
 * resizing as the `resizeMode` attribute says. User actions go the other way: they dispatch a
 * transaction through `change`, and the redraw follows from that. A drag is the exception, since
 * it changes only the image's style until the handle is released.
 */
import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import type { NodeView } from '@tiptap/pm/view'
import { admitPictures, createPlaceholder } from '../../../markdown'
import { articleOf } from '../articleOf'
import { heldAddresses } from './heldPictures'
import { buildUrl, isOSSUrl, withoutQuery } from './OssImageUrlHelper'
import { type Handle, HANDLES, resizedTo, type Size } from './resizedTo'

interface ImageAttributes {
  src: string
  alt: string | null
  title: string | null
  width: number | null
  height: number | null
  originalSrc: string | null
  resizeMode: 'normal' | 'resizing'
}

/**
 * Draws a picture, or a button in its place while it is held back. While it is being resized it has handles; a press
 * anywhere else ends that and saves.
 */
export class ImageView implements NodeView {
  readonly dom = document.createElement('div')
  private readonly img = document.createElement('img')
  /**
   * Set exactly while the handles are shown. Aborting it removes the listeners on the handles, the
   * document and the editor in one go.
   */
  private resizing?: AbortController

  constructor(
    private node: Node,
    private readonly editor: Editor,
    private readonly getPos: () => number | undefined,
  ) {
    this.dom.className = 'image-resize-container'
    this.img.onload = () => delete this.dom.dataset.missing
    this.img.onerror = () => (this.dom.dataset.missing = this.attributes.alt || '图片')
    this.draw()
  }

  /**
   * False makes ProseMirror build a new view. The node is stored before drawing, because `draw`
   * reads its attributes from there.
   */
  update(node: Node): boolean {
    if (node.type !== this.node.type) return false
    this.node = node
    this.draw()
    return true
  }

  /** Handles come and go, and a drag changes the size: the document learns of it at the end. */
  ignoreMutation = (): boolean => true
  /**
   * ProseMirror doesn't handle events on the handles and the placeholder, so that a press there
   * doesn't select or drag the node.
   */
  stopEvent = ({ target }: Event): boolean =>
    target instanceof Element && target.matches('.resize-handle, .held-picture')
  selectNode = (): void => this.dom.classList.add('ProseMirror-selectednode')
  deselectNode = (): void => this.dom.classList.remove('ProseMirror-selectednode')
  /**
   * The listener on the document would otherwise outlive a picture that is removed while it is
   * being resized.
   */
  destroy = (): void => this.resizing?.abort()

  private get attributes(): ImageAttributes {
    return this.node.attrs as ImageAttributes
  }

  private draw(): void {
    const { src, alt, title, width, height, resizeMode } = this.attributes
    const [held] = heldAddresses(this.attributes)
    this.dom.toggleAttribute('data-held', held !== undefined)
    if (held) return this.hold(held)
    // The image isn't in the container at first, nor after a placeholder has taken its place.
    if (!this.img.parentNode) this.dom.replaceChildren(this.img)
    // Compares the attribute, since the property `src` gives the resolved address. Setting it
    // again at each update would start the load anew.
    if (this.img.getAttribute('src') !== src) this.img.src = src
    this.img.alt = alt ?? ''
    this.img.title = title ?? ''
    this.show({ width, height })
    this.dom.dataset.resizeMode = resizeMode
    if (resizeMode === 'resizing') this.startResizing()
    else this.endResizing()
  }

  private hold(address: string): void {
    this.endResizing()
    delete this.dom.dataset.missing
    const place = createPlaceholder(address, this.attributes.alt ?? '')
    place.onclick = () => {
      // a resized picture has two addresses, but the button has named one host
      const { host } = new URL(address)
      // If the second address is on another host it stays held, and the `draw` below shows a
      // placeholder for that one.
      admitPictures(heldAddresses(this.attributes).filter((one) => new URL(one).host === host))
      this.draw()
      this.editor.view.dispatch(this.editor.state.tr) // tells the tools of the picture
    }
    // `stopEvent` keeps these keys from the editor. Preventing the default avoids a second click
    // where the browser makes one from the key itself.
    place.onkeydown = (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      place.click()
    }
    this.dom.replaceChildren(place)
  }

  /**
   * A null or zero width clears the style, and the picture gets its natural size.
   */
  private show({ width, height }: { width: number | null; height: number | null }): void {
    this.img.style.width = width ? `${width}px` : ''
    // a narrow window makes it smaller, and it keeps its form
    this.img.style.aspectRatio = width && height ? `${width} / ${height}` : ''
  }

  private startResizing(): void {
    // `draw` comes here at each update in resizing mode, and the handles in place must stay.
    if (this.resizing) return
    this.resizing = new AbortController()
    const { signal } = this.resizing
    const handles = document.createElement('div')
    handles.className = 'image-resize-handles'
    for (const position of HANDLES) {
      const handle = document.createElement('div')
      handle.className = `resize-handle resize-handle-${position}`
      handle.dataset.position = position
      handle.addEventListener('pointerdown', (event) => this.drag(event, position), { signal })
      handles.append(handle)
    }
    this.dom.append(handles)
    // The toolbar is exempt, so its buttons can be pressed without ending the mode.
    // `globalThis.Node` is the DOM's class, as `Node` here is ProseMirror's type.
    const leave = ({ target }: Event): void => {
      const isTool = target instanceof Element && target.closest('[role="toolbar"]')
      if (target instanceof globalThis.Node && !this.dom.contains(target) && !isTool) this.leave()
    }
    document.addEventListener('pointerdown', leave, { capture: true, signal })
    // Capturing and stopping the event keeps the key from the editor, which would otherwise take
    // Enter as an edit at the selected picture.
    this.editor.view.dom.addEventListener(
      'keydown',
      (event) => {
        if (event.key !== 'Escape' && event.key !== 'Enter') return
        event.preventDefault()
        event.stopPropagation()
        this.leave()
      },
      { capture: true, signal },
    )
  }

  private endResizing(): void {
    this.resizing?.abort()
    this.resizing = undefined
    this.dom.querySelector('.image-resize-handles')?.remove()
  }

  /**
   * The handles aren't removed here: the dispatch in `change` leads to `update`, `draw` and
   * `endResizing`. It is synchronous, so the save comes after the mode has been reset.
   */
  private leave(): void {
    this.change({ resizeMode: 'normal' })
    void articleOf(this.editor).save()
  }

  private drag(event: PointerEvent, handle: Handle): void {
    event.preventDefault()
    // Measures the size on screen, because the attributes may be null or larger than a narrow
    // window allows.
    const start = { width: this.img.offsetWidth, height: this.img.offsetHeight }
    const most = this.dom.parentElement?.clientWidth ?? Infinity
    const element = event.currentTarget as HTMLElement
    let size: Size | undefined
    const move = ({ clientX, clientY }: PointerEvent): void => {
      size = resizedTo(handle, start, clientX - event.clientX, clientY - event.clientY, most)
      this.show(size)
    }
    // With the capture, moves arrive even when the pointer is off the handle. Losing it covers
    // both release and cancellation, so `end` runs either way.
    element.setPointerCapture(event.pointerId)
    element.addEventListener('pointermove', move)
    const end = (): void => {
      element.removeEventListener('pointermove', move)
      // Without a move there is no size, and a mere press on a handle leaves the document as it
      // is.
      if (size) this.keep(size)
    }
    element.addEventListener('lostpointercapture', end, { once: true })
  }

  /**
   * Scales from the original address, so repeated drags don't stack. A drag to 300 wide turns
   * "a.png?fileId=1" into the `src` "a.png?x-oss-process=image/resize,m_lfit,w_300,limit_1" and
   * the `originalSrc` "a.png".
   */
  private keep(size: Size): void {
    const { src, originalSrc } = this.attributes
    const address = originalSrc || src
    const processing = { resize: { mode: 'lfit', width: size.width } }
    if (!isOSSUrl(address)) return this.change(size)
    const scaled = { src: buildUrl(address, processing), originalSrc: originalSrc || withoutQuery(src) }
    // Must precede `change`, whose redraw asks whether either of these new addresses is held.
    admitPictures([scaled.src, scaled.originalSrc])
    this.change({ ...size, ...scaled, ossParams: processing })
  }

  /**
   * `getPos` gives undefined once the view has left the document. Setting attributes moves no
   * positions, so `at` holds for the whole loop. Changes of the mode stay out of the undo history,
   * while a new size can be undone.
   */
  private change(attributes: object): void {
    const at = this.getPos()
    if (at === undefined) return
    const { tr } = this.editor.state
    for (const [name, value] of Object.entries(attributes)) tr.setNodeAttribute(at, name, value)
    if ('resizeMode' in attributes) tr.setMeta('addToHistory', false)
    this.editor.view.dispatch(tr)
  }
}
