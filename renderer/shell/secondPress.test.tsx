import { Select } from 'antd'
import { useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { guardSecondPress } from './secondPress'
import { endShow, showForTest } from './showForTest'

guardSecondPress()
afterEach(endShow)

const done: string[] = []
const button = (name: string) => page.getByRole('button', { name })

function Composer() {
  const [answering, setAnswering] = useState(false)
  const press = (): void => {
    done.push(answering ? '停止' : '发送')
    setAnswering(!answering)
  }
  return <button type="button" aria-label={answering ? '停止' : '发送'} onClick={press} />
}

function Files() {
  const [files, setFiles] = useState(['甲', '乙', '丙', '丁'])
  return files.map((file) => (
    <button
      key={file}
      type="button"
      style={{ width: 80 }}
      onClick={() => setFiles(files.filter((one) => one !== file))}
    >
      移除 {file}
    </button>
  ))
}

test('a double click on a button that becomes another one does only what it said at first', async () => {
  showForTest(<Composer />)
  await button('发送').dblClick()
  expect(done.splice(0)).toEqual(['发送'])
  // keys are never pressed twice by habit
  await userEvent.keyboard('{Enter}{Enter}')
  expect(done.splice(0)).toEqual(['停止', '发送'])
})

test('a double click takes one file away, and quick presses take several', async () => {
  showForTest(<Files />)
  await button('移除 甲').dblClick()
  expect(page.getByRole('button').elements()).toHaveLength(3)
  await button('移除 乙').click({ clickCount: 3 })
  expect(page.getByRole('button').elements()).toHaveLength(1)
})

function Speed() {
  const [speed, setSpeed] = useState(1)
  return <button type="button" aria-label={`播放速度 ${speed}x`} onClick={() => setSpeed(speed + 1)} />
}

/** Its button is grey until something is pressed, and then another one. */
function Late() {
  const [isReady, setReady] = useState(false)
  return (
    <div onPointerUp={() => setTimeout(() => setReady(true))}>
      <button key={String(isReady)} type="button" disabled={!isReady} onClick={() => done.push('保存')}>
        {isReady ? '保存' : '保存中'}
      </button>
    </div>
  )
}

test('the same button, a box with its label and words take every press', async () => {
  showForTest(
    <>
      <Speed />
      <label>
        <input type="checkbox" /> 自动播放
      </label>
      <p>Some words</p>
    </>,
  )
  await button('播放速度 1x').click({ clickCount: 5 })
  await expect.element(button('播放速度 6x')).toBeInTheDocument()
  await page.getByText('自动播放').click()
  await expect.element(page.getByRole('checkbox')).toBeChecked()
  await page.getByText('Some words').dblClick({ position: { x: 5, y: 8 } })
  expect(getSelection()?.toString().trim()).toBe('Some')
})

test('a list that opens under the first press stays open', async () => {
  showForTest(<Select style={{ width: 120 }} options={[{ value: '中文' }]} />)
  await page.getByRole('combobox').dblClick()
  await expect.element(page.getByRole('combobox')).toHaveAttribute('aria-expanded', 'true')
})

test('a second press counts where the first one met a grey button', async () => {
  showForTest(<Late />)
  await button('保存').click({ force: true, clickCount: 2, delay: 50 })
  expect(done.splice(0)).toEqual(['保存'])
})
