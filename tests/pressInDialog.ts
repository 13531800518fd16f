import type { Page } from 'playwright'

/**
 * By key: a dialog that still opens may move between the pointer's press and release on a busy machine. The page may
 * close at once, before the press is reported.
 */
export async function pressInDialog(page: Page, name: string | RegExp): Promise<void> {
  const press = page.getByRole('dialog').getByRole('button', { name }).press('Enter')
  await Promise.any([press, page.waitForEvent('close')])
}
