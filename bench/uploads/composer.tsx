import { App, ConfigProvider } from 'antd'
import { createRoot } from 'react-dom/client'
import { AskWindow } from '../../renderer/chat/composer'
import { fakeHost } from '../../renderer/shell/fakeSurroundings'
import '../../renderer/shell/theme/tokens.css'
import '../../renderer/shell/theme/page.css'

const nothing = (): boolean => false

export function showComposer(): void {
  fakeHost()
  createRoot(document.querySelector('#root')!).render(
    <ConfigProvider>
      <App component={false}>
        <div style={{ margin: '300px auto', width: 760 }}>
          <AskWindow
            isAnswerComplete
            mergedList={[]}
            handleSendBtnClick={nothing}
            handleRecoverBySendMsg={nothing}
            stopAnswer={nothing}
          />
        </div>
      </App>
    </ConfigProvider>,
  )
}
