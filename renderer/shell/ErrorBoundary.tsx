import { Component, type ReactNode } from 'react'

interface Props {
  children: ReactNode
}

/** Stands outside of every provider, so it gets by without the control kit. React logs the failure itself. */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError(): { hasFailed: boolean } {
    return { hasFailed: true }
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children
    return (
      <div className="error-container" role="alert">
        <h1>页面出错了</h1>
        <p>重新加载通常可以解决问题，您的对话记录不会丢失。</p>
        <button type="button" onClick={() => window.location.reload()}>
          重新加载
        </button>
      </div>
    )
  }
}
