import type { Rectangle } from 'electron'
import { ShellObject } from '../shellObject'

/** What a view must know of the window at the top of its tree. */
interface ViewHost {
  /** Whether pages in it count as visible. */
  paints(): boolean
}

/** A box in a tree of boxes. Nothing is drawn here; pages are told their size and whether they are seen. */
export class View extends ShellObject {
  readonly children: View[] = []
  parent: View | null = null
  /** Only at the top of the tree. */
  host: ViewHost | null = null
  backgroundColor = '#00000000'
  borderRadius = 0
  private bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 }
  private visible = true

  /** Adding a child again moves it, to the top unless a place is given. */
  addChildView(view: View, index?: number): void {
    if ((view as View) === this) throw new Error('A view cannot be added as its own child')
    view.parent?.removeChildView(view)
    this.children.splice(index ?? this.children.length, 0, view)
    view.parent = this
    view.update()
  }

  removeChildView(view: View): void {
    const index = this.children.indexOf(view)
    if (index < 0) return
    this.children.splice(index, 1)
    view.parent = null
    view.update()
  }

  setBounds(bounds: Rectangle): void {
    const before = this.bounds
    this.bounds = { x: bounds.x, y: bounds.y, width: bounds.width, height: bounds.height }
    this.update()
    if (JSON.stringify(before) !== JSON.stringify(this.bounds)) this.emit('bounds-changed')
  }

  getBounds(): Rectangle {
    return { ...this.bounds }
  }

  setVisible(visible: boolean): void {
    this.visible = visible
    this.update()
  }

  getVisible(): boolean {
    return this.visible
  }

  setBackgroundColor(colour: string): void {
    this.backgroundColor = colour
  }

  setBorderRadius(radius: number): void {
    this.borderRadius = radius
  }

  get root(): View {
    return this.parent ? this.parent.root : this
  }

  /** Whether the view and all around it are seen. */
  protected isShown(): boolean {
    return this.visible && (this.parent ? this.parent.isShown() : (this.host?.paints() ?? false))
  }

  /** After any change of place or visibility, here or further up. */
  update(): void {
    for (const child of this.children) child.update()
  }
}
