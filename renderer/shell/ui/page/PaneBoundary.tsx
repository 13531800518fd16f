import { Component, type ReactNode } from 'react'
import { StateNotice } from './StateNotice'

interface PaneBoundaryProps {
  /** What the pane shows: another one is tried again by itself. */
  shown?: unknown
  /** In place of the usual notice, where that is too large. */
  fallback?: ReactNode
  children: ReactNode
}

/** Around each part of a window that people use for itself: what breaks in it leaves the others alone. React logs it. */
export class PaneBoundary extends Component<PaneBoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError(): { hasFailed: boolean } {
    return { hasFailed: true }
  }

  override componentDidUpdate({ shown }: PaneBoundaryProps): void {
    if (this.state.hasFailed && shown !== this.props.shown) this.retry()
  }

  private readonly retry = (): void => this.setState({ hasFailed: false })

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children
    if (this.props.fallback) return this.props.fallback
    return (
      <StateNotice
        kind="failed"
        title="这里出错了"
        advice="其他地方可以照常使用。"
        action={{ label: '重试', onClick: this.retry }}
      />
    )
  }
}
