/*
 * Draws the feature cards in a real browser, first with one set of names and then with another,
 * and reads back what is on the page.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { toFeatureCards } from './featureCardList'
import { FeatureCards } from './FeatureCards'

afterEach(endShow)

test('two cards of one kind both show, and go when the service has others', async () => {
  const show = (...names: string[]) => {
    // Each name becomes a group with a single child.
    const cards = toFeatureCards(names.map((name) => ({ childList: [{ childName: name }] })))
    showForTest(<FeatureCards cards={cards} visible onFunctionClick={() => {}} />)
  }
  // Takes the text of each card's last element without its first character.
  const shown = () =>
    page
      .getByRole('listitem')
      .elements()
      .map((card) => card.lastElementChild?.textContent?.slice(1))
  show('市场调研', '企业分析', '论文写作')
  await expect.poll(shown).toEqual(['市场调研', '企业分析', '论文写作'])
  show('模板库', '行业研究')
  await expect.poll(shown).toEqual(['模板库', '行业研究'])
})
