/*
 * Checks that the card recovers by itself when its first profile load fails, brings no profile or
 * brings one without a picture.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { AccountCard } from './AccountCard'

afterEach(endShow)

const userProfile = { account: '13800138000', nickname: '小周', avatar: 'data:,' }

test.each([
  ['a call that fails', () => Promise.reject(new Error('busy'))],
  ['an answer without a profile', () => ({})],
  ['a profile without a picture', () => ({ userProfile: { ...userProfile, nickname: '', avatar: '' } })],
])('the card asks again after %s', async (_what, first) => {
  fakeHost()
  let calls = 0
  // The counter is compared before it is raised: the first call gets the case's answer, and later
  // ones get the full profile.
  fakeService({ '/userInfo': () => (calls++ === 0 ? first() : { userProfile }) })
  showForTest(<AccountCard />)
  await expect.element(page.getByRole('heading', { name: '小周' })).toBeVisible()
})
