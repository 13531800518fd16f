/*
 * Asks which search engine to use when the 'settings:search-engine' push arrives, and is otherwise
 * closed. Each opening reads the stored engine again, so a choice that was cancelled earlier is
 * replaced once the read succeeds.
 */
import { Modal, Radio } from 'antd'
import { useEffect, useState } from 'react'
import { ask, onPush, tell } from '../../shell/host'
import { popups } from '../../shell/popups'

const KEY = 'defaultSearchEngine'

const searchEngines = [
  { value: 'baidu', label: '百度' },
  { value: 'google', label: 'Google' },
  { value: 'bing', label: 'Microsoft Bing' },
]

/** Opens when a page asks the settings for it. */
export function SearchEngineModal() {
  const [isOpen, setOpen] = useState(false)
  const [engine, setEngine] = useState('bing')
  useEffect(
    () =>
      onPush('settings:search-engine', () => {
        // Opens before the read has answered. Until then, or if the read fails, the dialog shows
        // the engine it held last, at first 'bing'.
        setOpen(true)
        ask('store:get', KEY, 'bing').then(
          (known) => setEngine(String(known)),
          (error: unknown) => console.warn('The search engine could not be read', error),
        )
      }),
    [],
  )
  const save = async (): Promise<void> => {
    try {
      await ask('store:set', KEY, engine)
      // Told only after the value has been stored. A failed write skips this and the closing, so
      // the choice stays on screen for another try.
      tell('search-engine:set-default', engine)
      setOpen(false)
    } catch {
      void popups.message.error('设置未保存，请重试')
    }
  }
  return (
    <Modal
      open={isOpen}
      title="选择搜索引擎"
      width={600}
      centered
      okText="保存"
      cancelText="取消"
      onOk={save}
      onCancel={() => setOpen(false)}
    >
      <p>这里选择的搜索引擎将用于地址栏中的网页搜索，和 AI 搜索结果下方返回的网页搜索结果。</p>
      <Radio.Group
        vertical
        aria-label="搜索引擎"
        options={searchEngines}
        value={engine}
        onChange={({ target }) => setEngine(String(target.value))}
      />
    </Modal>
  )
}
