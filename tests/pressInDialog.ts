import type { Page } from 'playwright'

/** By key: a dialog that still opens may move between the pointer's press and release on a busy machine. */
export const pressInDialog = (page: Page, name: string | RegExp): Promise<void> =>
  page.getByRole('dialog').getByRole('button', { name }).press('Enter')
