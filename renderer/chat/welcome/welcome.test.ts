/*
 * Checks the pure parts of the welcome: naming cards, parsing writing forms, turning the example
 * list by weekday and splitting tags. None of it calls the service or renders a component.
 */
import { expect, test } from 'vitest'
import { DEFAULT_FEATURE_CARDS, toFeatureCards } from './featureCardList'
import { splitTag } from './homeExamples'
import { ofToday } from './ImageGenExamples'
import { toQuestion, toTemplateNodes } from './writingForm'

/**
 * All entries bear the same parentName, so a card named after it would fail the test.
 */
const entry = (...names: string[]) => ({ parentName: '求职助手', childList: names.map((childName) => ({ childName })) })

test('a card is named after its functions, else after its place', () => {
  const kinds = (entries: Parameters<typeof toFeatureCards>[0]) =>
    toFeatureCards(entries).map(({ buttonsName, text }) => `${buttonsName} ${text}`)
  expect(kinds(DEFAULT_FEATURE_CARDS)).toEqual([
    'ondrel_paper 科研助手',
    'resume_bot 求职助手',
    'ai_search_deep 研究助手',
    'ppt_generation PPT助手',
  ])
  // The second entry fits two kinds and takes the earlier one. The two "唱歌" fit none and differ
  // only by place: position 3 still has a kind, position 4 has not.
  expect(
    kinds([entry('论文写作'), entry('PPT生成', '市场调研'), entry('甲行', '业乙'), entry('唱歌'), entry('唱歌')]),
  ).toEqual([
    'ondrel_paper 科研助手',
    'ai_search_deep 研究助手',
    'ai_search_deep 研究助手',
    'ppt_generation PPT助手',
    'card_4 智能助手',
  ])
})

test.each([
  ['写给【谁】，提到[事]。', '写给[谁]，提到[事]。', '[谁]'],
  ['写{上半年}的总结，语气(简洁)，重点[成绩]', '写上半年的总结，语气简洁，重点[成绩]', '上半年'],
  ['以{雨天}为题', '以雨天为题', '雨天'],
  ['没有空格', '没有空格', undefined],
])('the form "%s" stands in the composer with its first blank selected', (template, expected, selected) => {
  // The range is checked by cutting it out of the text: in the second row "上半年" lies at 1 to 4. A
  // template without blanks has no range.
  const { text, blank } = toQuestion(template)
  expect([text, blank && text.slice(...blank)]).toEqual([expected, selected])
})

test('a form becomes nodes for the editor', () => {
  // Puts a node into one line and drops what is empty, so a blank without text shows only its
  // placeholder, while a filled one shows both.
  const brief = (template: string) =>
    toTemplateNodes(template).map(({ type, dataType, placeholder, children: [child] }) =>
      [type, dataType, placeholder, child?.text, child?.bold && 'bold'].filter(Boolean).join(' '),
    )
  expect(brief('甲【乙】丙[丁](戊){己}')).toEqual([
    'plainText 甲',
    'blankText audience [乙]',
    'plainText 丙',
    'blankText [丁]',
    'blankText [戊] 戊 bold',
    'blankText pptTheme [己] 己',
    'blankSpan blankSpan',
  ])
  // Without square brackets the whole template becomes one placeholder, braces included.
  expect(brief('以{雨天}为题')).toEqual(['placeholderText 以{雨天}为题', 'blankSpan blankSpan'])
  expect(brief('')).toEqual(['plainText 请输入内容', 'blankSpan blankSpan'])
})

test('examples begin elsewhere each day, and their tags stand apart', () => {
  const ten = Array.from({ length: 10 }, (_, index) => index)
  // On weekday 3 the start is 8 * 3 % 10 = 4.
  expect([ofToday(ten, 0)[0], ofToday(ten, 3)[0], ofToday(ten, 3).length, ofToday([], 3)]).toEqual([0, 4, 10, []])
  expect(splitTag({ name: '译成 #英文', text: 'x' })).toEqual({ name: '译成', tag: '#英文', text: 'x' })
})
