import { App, ConfigProvider } from 'antd'
import type { ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { PopupHolder } from './popups'
import { controlConfig } from './theme/controlConfig'
import './theme/page.css'
import './theme/tokens.css'

/** Clicks wait for moving things. */
const still = { token: { motion: false } }

let root: Root | undefined

/**
 * Puts a component into a test's page as the application would; once more, it draws the same one again. The returned
 * function takes it away.
 */
export function showForTest(component: ReactNode): () => void {
  root ??= createRoot(createPlace())
  root.render(
    <ConfigProvider {...controlConfig} theme={still}>
      <App component={false}>
        <PopupHolder />
        {component}
      </App>
    </ConfigProvider>,
  )
  return endShow
}

export function endShow(): void {
  root?.unmount()
  root = undefined
  document.body.replaceChildren()
}

function createPlace(): HTMLElement {
  const element = document.body.appendChild(document.createElement('div'))
  element.style.height = '100vh'
  return element
}
