/*
 * Runs the gallery in a browser page and checks the words of its toggle, the stage under keys and
 * wheel, and the opening of a picture among others. The mocks are restored after each test, so the
 * failing fetch of the last one stays its own.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { usePictures } from '../../../preview/pictures'
import { endShow, showForTest } from '../../../shell/showForTest'
import { ArtifactGallery } from './ArtifactGallery'

afterEach(() => {
  endShow()
  vi.restoreAllMocks()
})

/**
 * The star marks a primary file and leaves the name. Each file has a data address, so no link has
 * to be asked for.
 */
const files = (...names: string[]) =>
  names.map((name) => ({ name: name.replace('*', ''), isPrimary: name.endsWith('*'), downloadUrl: `data:,${name}` }))
const button = (name: string) => page.getByRole('button', { name, exact: true })

test.each([
  [['a.txt', 'b.txt', 'c.txt'], '', '查看 3 个副产物', '收起副产物'],
  [['a.pdf*', 'b.txt', 'c.txt'], '', '查看其他 2 个产物', '收起其他产物'],
  [['a.pptx*', 'b.pdf*', 'c.md'], '产物:', '查看其他 1 个产物', '收起其他产物'],
  [['1.md*', '2.md*', '3.md*', '4.md*', '5.md*', '6.md*', '7.md*'], '部分产物：', '查看全部 7 个产物', '收起产物列表'],
])('%j under %j: "%s"', async (names, title, more, less) => {
  showForTest(<ArtifactGallery artifacts={files(...names)} />)
  if (title) await expect.element(page.getByRole('heading', { name: title })).toBeVisible()
  await button(more).click()
  await expect.element(button(less)).toHaveAttribute('aria-expanded', 'true')
})

test('keys and the wheel choose what stands on the stage, and the conversation stays where it is', async () => {
  showForTest(<ArtifactGallery artifacts={files('a.pptx*', 'b.pdf*')} />)
  const stage = page.getByRole('group', { name: '产物' })
  await expect.element(page.getByText('1 / 2')).toBeVisible()
  stage.element().focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(stage.getByText('b.pdf')).toBeVisible()
  // Tells whether the gallery took the turn of the wheel for itself. The event must be cancelable,
  // or defaultPrevented would stay false whatever the handler does.
  const turn = (deltaY: number) => {
    const event = new WheelEvent('wheel', { deltaY, bubbles: true, cancelable: true })
    stage.element().dispatchEvent(event)
    return event.defaultPrevented
  }
  // The stage stands on b.pdf, the last of two. One turn on and one back have to end on a.pptx.
  expect([turn(100), turn(-100)]).toEqual([true, true])
  await expect.element(stage.getByText('a.pptx')).toBeVisible()
})

test('a picture opens among the others, though the address of one of them fails', async () => {
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'))
  // Has a key but no address, so its link must be requested, and that request fails. The preview
  // then holds 2 pictures, with c.png at index 1 instead of 2.
  const lost = { name: 'b.png', isPrimary: true, storageKey: 'k', chatId: 7 }
  showForTest(<ArtifactGallery artifacts={[...files('a.png*'), lost, ...files('c.png*')]} />)
  await page.getByRole('button', { name: 'c.png' }).first().click()
  await expect.poll(() => usePictures.getState()).toMatchObject({ open: true, index: 1, items: { length: 2 } })
})
