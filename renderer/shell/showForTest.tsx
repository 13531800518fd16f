import { App, ConfigProvider } from 'antd'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { PopupHolder } from './popups'
import { buttonConfig } from './theme/buttonConfig'
import './theme/page.css'
import './theme/tokens.css'

/** Clicks wait for moving things. */
const still = { token: { motion: false } }

/** Puts a component into a test's page as the application would. The returned function takes it away again. */
export function showForTest(component: ReactNode): () => void {
  const element = document.body.appendChild(document.createElement('div'))
  element.style.height = '100vh'
  const root = createRoot(element)
  root.render(
    <ConfigProvider button={buttonConfig} theme={still}>
      <App component={false}>
        <PopupHolder />
        {component}
      </App>
    </ConfigProvider>,
  )
  return () => {
    root.unmount()
    document.body.replaceChildren()
  }
}
