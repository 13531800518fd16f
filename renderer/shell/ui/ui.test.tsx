/*
 * Checks the shared interface parts in a real browser, since focus, layout and scrolling are what
 * matter here. Each test renders through `showForTest`, keeps the returned function in `end` for
 * the clean-up, and then acts through roles and keys as a user would. Parts that are controlled
 * from outside get a small wrapper component that holds their state.
 */
import { type ReactNode, useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showForTest } from '../showForTest'
import { AnchoredPanel } from './floating/AnchoredPanel'
import { Avatar } from './things/Avatar'
import { Chips } from './page/Chips'
import { ComposerBox } from './composer/ComposerBox'
import { FileTile } from './things/FileTile'
import { IconButton } from './marks/IconButton'
import { MenuEntry } from './composer/MenuEntry'
import { MoreActionsMenu } from './floating/MoreActionsMenu'
import { Row, RowList } from './rows/Row'
import { SearchField } from './page/SearchField'

/**
 * Does nothing at first, so that the clean-up also works when a test fails before it has rendered
 * anything.
 */
let end = (): void => {}
afterEach(() => end())

test('chips are one stop of the Tab key, and the arrow keys choose in a circle', async () => {
  const options = ['全部文件', '文档', '图片'].map((label) => ({ value: label, label }))
  const Kinds = () => {
    const [kind, setKind] = useState('全部文件')
    return <Chips label="分类" options={options} value={kind} onChange={setKind} />
  }
  end = showForTest(<Kinds />)
  await expect.element(page.getByRole('radio', { name: '文档' })).toBeVisible()
  // Tab lands on the checked first chip; one step left from there must wrap round to the last,
  // "图片".
  await userEvent.keyboard('{Tab}{ArrowLeft}')
  await expect.element(page.getByRole('radio', { checked: true })).toHaveTextContent('图片')
  await expect.element(page.getByRole('radio', { checked: true })).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  // A second Tab has to leave the group altogether instead of going to the next chip.
  expect(document.activeElement?.role).not.toBe('radio')
})

test('Escape empties a search before it reaches the window around it', async () => {
  // Stands for the surrounding window: it counts each Escape that bubbles out of the field.
  const closed = vi.fn()
  const Search = () => {
    const [text, setText] = useState('')
    return (
      <div onKeyDown={({ key }) => key === 'Escape' && closed()}>
        <SearchField label="搜索对话" value={text} onChange={setText} />
      </div>
    )
  }
  end = showForTest(<Search />)
  const field = page.getByRole('searchbox')
  await field.fill('黄山')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('')
  expect(closed).not.toHaveBeenCalled()
  // Now the field is empty, so the same key has to get through.
  await userEvent.keyboard('{Escape}')
  expect(closed).toHaveBeenCalledOnce()
})

test('the buttons of a row that opens act for themselves', async () => {
  const [opened, deleted] = [vi.fn(), vi.fn()]
  const bin = <IconButton icon="trash" label="删除" onClick={deleted} />
  end = showForTest(
    <RowList label="文件">
      <Row title="方案.docx" actions={bin} end="昨天" onOpen={opened} />
    </RowList>,
  )
  // Presses a point of the row rather than the button by its name, so it also checks that the
  // opening area reaches that far.
  await page.getByRole('listitem').click({ position: { x: 200, y: 20 } })
  expect(opened).toHaveBeenCalledOnce()
  await page.getByRole('button', { name: '删除' }).click()
  // The count of `opened` must still be 1: pressing the bin may not open the row as well.
  expect([opened.mock.calls.length, deleted.mock.calls.length]).toEqual([1, 1])
})

test('in a narrow list, buttons that are hidden take no room from the names', async () => {
  // The wrapper is a size container, so container queries inside it see 300 px, however wide the
  // test page is.
  const rows = (actions?: ReactNode) => (
    <div style={{ width: 300, containerType: 'inline-size' }}>
      <RowList label="文件">
        <Row title="方案.docx" actions={actions} end="昨天" onOpen={() => {}} />
      </RowList>
    </div>
  )
  const row = page.getByRole('button', { name: '方案.docx' })
  end = showForTest(rows())
  await expect.element(row).toBeVisible()
  // The width without any actions is the measure for the second rendering.
  const { width } = row.element().getBoundingClientRect()
  showForTest(rows(<IconButton icon="trash" label="删除" onClick={() => {}} />))
  // The width is compared while the button is visible, so appearing under the pointer may not
  // squeeze the name either.
  await row.hover()
  await expect.element(page.getByRole('button', { name: '删除' })).toHaveStyle({ opacity: '1' })
  expect(row.element().getBoundingClientRect().width).toBe(width)
  await page.getByRole('button', { name: '删除' }).click()
})

test('a file that failed says why and can be tried again; a picture that fails gives way to the default one', async () => {
  const retry = vi.fn()
  end = showForTest(
    <>
      <FileTile name="合同.pdf" state={{ kind: 'failed', reason: '文件太大' }} onRetry={retry} onRemove={() => {}} />
      <Avatar src="data:image/png;base64,broken" name="小明" kind="person" />
    </>,
  )
  await expect.element(page.getByText('文件太大')).toBeVisible()
  await page.getByRole('button', { name: '重试上传 合同.pdf' }).click()
  expect(retry).toHaveBeenCalledOnce()
  // The data URL is no valid picture, so the `img` reports an error and `Avatar` changes its
  // source. The broken address doesn't contain "svg", so only the default picture can pass.
  await expect.element(page.getByRole('img', { name: '小明' })).toHaveAttribute('src', expect.stringContaining('svg'))
})

test('the menu of a composer, which stands elsewhere in the page, is gone through and left with keys', async () => {
  const Menu = () => {
    const [open, setOpen] = useState(false)
    return (
      <MoreActionsMenu open={open} onOpenChange={setOpen}>
        <MenuEntry icon="file" label="添加文件" onClick={() => {}} />
        <MenuEntry icon="cut" label="截图" onClick={() => {}} />
      </MoreActionsMenu>
    )
  }
  end = showForTest(<Menu />)
  const plus = page.getByRole('button', { name: '更多操作' })
  await expect.element(plus).toBeVisible()
  // Focus is set directly, so that the menu is opened by key and the pointer plays no part.
  plus.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('button', { name: '添加文件' })).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('button', { name: '截图' })).toHaveFocus()
  // Tab doesn't go on to the next entry: it closes the menu and returns the focus to the button
  // that opened it.
  await userEvent.keyboard('{Tab}')
  await expect.element(plus).toHaveFocus()
  await expect.element(plus).toHaveAttribute('aria-expanded', 'false')
})

test('a composer behind a dialog leaves the focus there, also when its answer ends', async () => {
  // The same tree with and without a running answer; the change from true to false is the moment
  // at which the composer could take the focus.
  const chat = (isAnswering: boolean) => (
    <>
      <ComposerBox isAnswering={isAnswering} actions={null}>
        <textarea />
      </ComposerBox>
      <div role="dialog" aria-modal="true">
        <button type="button">收藏</button>
      </div>
    </>
  )
  end = showForTest(chat(true))
  const button = page.getByRole('button', { name: '收藏' })
  await button.click()
  showForTest(chat(false))
  // Without this wait the check would pass at once, before a late change of focus could happen.
  await new Promise((resolve) => setTimeout(resolve, 100))
  await expect.element(button).toHaveFocus()
})

// The anchor is 20 px high and the panel keeps 8 px away: 40 + 20 + 8 = 68 below it, and
// innerHeight - 40 - 8 = innerHeight - 48 above it. The last anchor lies partly outside the
// window, so the panel is held 8 px from the right and upper edges.
test.each([
  ['below its anchor', { left: 40, top: 40 }, { left: 40, top: 68 }],
  [
    'above it where there is no room',
    { left: 40, top: innerHeight - 40 },
    { left: 40, bottom: expect.closeTo(innerHeight - 48, 0) },
  ],
  ['inside the window', { left: innerWidth - 30, top: -200 }, { right: innerWidth - 8, top: 8 }],
])('a panel stands %s', async (_where, place, expected) => {
  const Page = () => {
    // State instead of a ref object: setting it renders again, and the panel appears once its
    // anchor exists.
    const [anchor, setAnchor] = useState<HTMLElement | null>(null)
    return (
      <div ref={setAnchor} style={{ position: 'fixed', width: 20, height: 20, ...place }}>
        {anchor && (
          <AnchoredPanel label="原因" anchor={anchor} onClose={() => {}}>
            <input />
          </AnchoredPanel>
        )}
      </div>
    )
  }
  end = showForTest(<Page />)
  // Polls, because the panel may get its final place after it first appears. Only the edges named
  // in the row are compared.
  await expect.poll(() => page.getByRole('dialog').element().getBoundingClientRect()).toMatchObject(expected)
})

test('a press beside a panel counts, and the page stays where the reader has scrolled to', async () => {
  const pressed = vi.fn()
  const Page = () => {
    const [anchor, setAnchor] = useState<HTMLElement | null>(null)
    return (
      <div data-testid="area" style={{ height: 300, overflow: 'auto' }}>
        <button type="button" onClick={({ currentTarget }) => setAnchor(currentTarget)}>
          评价
        </button>
        <div style={{ height: 2000 }} />
        <button type="button" onClick={pressed}>
          复制
        </button>
        {anchor && (
          <AnchoredPanel label="原因" anchor={anchor} onClose={() => setAnchor(null)}>
            <input />
          </AnchoredPanel>
        )}
      </div>
    )
  }
  end = showForTest(<Page />)
  await page.getByRole('button', { name: '评价' }).click()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  const area = page.getByTestId('area').element()
  // More than the area can scroll, so the browser stops at the end. The real position is therefore
  // read back for the comparison below.
  area.scrollTop = 5000
  const { scrollTop } = area
  // One press has to do both: close the panel and reach the button beneath the reader's pointer.
  await page.getByRole('button', { name: '复制' }).click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // Had closing the panel returned the focus to its anchor with scrolling, the area would have
  // jumped back to the top.
  expect([pressed.mock.calls.length, area.scrollTop]).toEqual([1, scrollTop])
})
