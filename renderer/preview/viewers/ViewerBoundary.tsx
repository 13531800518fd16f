import { Component, type ReactNode } from 'react'

interface ViewerBoundaryProps {
  onFail: (error: unknown) => void
  children: ReactNode
}

/** Files come from anywhere: one that can't be drawn mustn't take the page with it. */
export class ViewerBoundary extends Component<ViewerBoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError(): { hasFailed: boolean } {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown): void {
    this.props.onFail(error)
  }

  override render(): ReactNode {
    return this.state.hasFailed ? null : this.props.children
  }
}
