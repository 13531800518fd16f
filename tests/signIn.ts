import type { Page } from 'playwright'
import type { Application } from './application'

export const ACCOUNT = '13800138000'

/** Signs in without the sign-in page and answers the desk once it listens. */
export async function signIn(application: Application, account = ACCOUNT): Promise<Page> {
  const session = await application.control.signIn(account)
  const desk = await application.page(/#\/?desk/)
  // a page that is still asking the host while it starts can't hand anything over
  await desk.waitForLoadState()
  await desk.evaluate((identity) => {
    Object.assign(window, { isBefore: true })
    window.pageChannel!.send('session:signed-in', identity)
    window.pageChannel!.send('client:credentials-refreshed')
    window.pageChannel!.send('session:reload-pages')
  }, session)
  // the page of somebody who was signed in already looks the same until it is loaded again
  await desk.waitForFunction(() => !('isBefore' in window), undefined, { polling: 25 })
  await desk.getByRole('navigation').or(desk.getByRole('complementary')).first().waitFor()
  return application.page(/#\/?desk/)
}
