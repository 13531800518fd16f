import { Component, createRef, type ReactNode } from 'react'

interface SmoothFoldProps {
  folded: boolean
  children: ReactNode
}

const DURATION = 240

/** Lets what lies below glide up when its content folds, in place of a jump under the reader's eyes. */
export class SmoothFold extends Component<SmoothFoldProps> {
  private readonly box = createRef<HTMLDivElement>()

  /** Only a class can measure what is about to be replaced. */
  override getSnapshotBeforeUpdate({ folded }: SmoothFoldProps): number | null {
    return this.props.folded && !folded ? (this.box.current?.offsetHeight ?? null) : null
  }

  override componentDidUpdate(_props: SmoothFoldProps, _state: unknown, before: number | null): void {
    const box = this.box.current
    if (before === null || !box || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    // measuring what it comes to would scroll the reader up, who then seems to have left the end
    const heights = [`${before}px`, 'auto'].map((height) => ({ height, overflow: 'clip' }))
    box.animate(heights, { duration: DURATION, easing: 'ease-out' })
  }

  override render(): ReactNode {
    // with the margins of its content: those beside it would give way while its height is animated
    return (
      <div ref={this.box} style={{ display: 'flow-root', interpolateSize: 'allow-keywords' }}>
        {this.props.children}
      </div>
    )
  }
}
