/*
 * Runs the same scenario over six dialogs in a real browser: half-written text must survive Escape
 * and a stray click, and an untouched dialog must close. Each row of the table draws one dialog,
 * and all share the close mock, which is cleared at the start of a run. Long texts must also hold
 * back the unloading of the page, short ones must not.
 */
import type { ReactNode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { FeedbackModal } from '../account/feedback/FeedbackModal'
import { AppealModal } from '../account/suspension/AppealModal'
import { FeedbackDialog } from '../chat/actions/feedback/FeedbackDialog'
import { RenameDialog } from '../history/RenameDialog'
import { fakeHost } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { PasteTextDialog } from '../slides/PasteTextDialog'
import { BookmarkDialog } from '../space/bookmarks/BookmarkDialog'

afterEach(endShow)

const close = vi.fn()
const conversation = { id: 7, name: '夜市', createTime: '', updateTime: '' }
/**
 * dispatchEvent returns false once a listener has called preventDefault on a cancelable event, so
 * true here means that something holds the page.
 */
const isPageHeld = (): boolean => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

test.each<[string, () => ReactNode, 'short'?]>([
  ['an opinion of the product', () => <FeedbackModal visible onClose={close} />],
  ['an opinion of an answer', () => <FeedbackDialog kind="like" onSubmit={vi.fn()} onClosed={close} />],
  ['an appeal', () => <AppealModal visible onCancel={close} fetchUserStatus={vi.fn()} />],
  ['a text for slides', () => <PasteTextDialog open onCancel={close} handleNext={vi.fn()} />],
  ['a name', () => <RenameDialog item={conversation} onClose={close} />, 'short'],
  ['a bookmark', () => <BookmarkDialog bookmark={{}} onSave={vi.fn()} onClose={close} />, 'short'],
])(
  '%s outlasts Escape and a click beside its dialog, and if long the page; with nothing written Escape closes',
  async (_what, draw, length) => {
    fakeHost()
    close.mockClear()
    showForTest(draw())
    const field = page.getByRole('textbox').first()
    await expect.element(field).toBeVisible()
    // A field may open with text in it, so "nothing written" means this value and not an empty
    // field.
    const { value: before } = field.element() as HTMLInputElement
    await field.fill('写到一半')
    await userEvent.keyboard('{Escape}')
    // Two pixels from the wrapper's corner lies beside the dialog, where a click would normally
    // close it.
    await userEvent.click(document.querySelector('.ant-modal-wrap')!, { position: { x: 2, y: 2 } })
    await expect.element(field).toHaveValue('写到一半')
    expect(close).not.toHaveBeenCalled()
    expect(isPageHeld()).toBe(length !== 'short')

    await field.fill(before)
    await userEvent.keyboard('{Escape}')
    // Polled, since the closing need not be reported at once.
    await expect.poll(() => close).toHaveBeenCalled()
    expect(isPageHeld()).toBe(false)
  },
)
