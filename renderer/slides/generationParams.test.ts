/*
 * Checks the way from a service reply to a deck and from there to the parameters that are sent.
 * One request, reply and deck are built at the top and shared; the tests vary them by spreading
 * into new objects, so no case affects another.
 */
import { expect, test } from 'vitest'
import {
  type Deck,
  deckOf,
  firstSaveParams,
  getGengrationParams,
  outlineRequest,
  usualSettings,
} from './generationParams'

const request = outlineRequest('夜市', ['https://a.example/1.md'], usualSettings)
/**
 * The target "家长" should become the audience of the deck. Nothing reads "kept" or "imgColor"; they
 * show that generateParam travels back whole.
 */
const reply = {
  id: 7,
  title: '夜市',
  chapters: [{ id: 1, chapterTitle: '一', chapterContents: [] }],
  generateParam: { kept: [1], advanceConfig: { target: '家长', tone: '', imgColor: 'x' } },
}
const deck = deckOf(reply, request, usualSettings)
const files = ['https://a.example/1.md', 'https://a.example/2.txt']

test('an outline travels as it came, with the settings that it proposed', () => {
  // The files appear although usualSettings has the type "base", because deckOf switches each new
  // deck to "docs".
  expect(getGengrationParams(deck, files)).toEqual({
    outline: {
      title: '夜市',
      subTitle: '',
      chapters: reply.chapters,
      input: '请帮我写一个{{key}}',
      id: 7,
      generateParam: reply.generateParam,
    },
    targetLanguage: 'cn',
    isCreateNote: true,
    cardNoteLength: 'middle',
    search: false,
    advancedParam: {
      baseType: 'docs',
      textConfig: 'middel',
      tone: '',
      target: '家长',
      fileUrls: files,
      command: '请帮我写一个{{key}}',
      keys: ['[夜市]'],
      commandRequire: '',
      requiredKeys: [],
      editorValue: '""',
      cardNoteLength: 'middle',
    },
  })
})

const { textConfig, mainContentConfig, askParamsCopy } = deck
// Each row changes one setting and names only the parameters that should follow, which is enough
// for toMatchObject. In the web row two files are still passed in, but the type "base" empties
// fileUrls.
test.each<[string, Partial<Deck>, object]>([
  ['words', { textConfig: { ...textConfig, wordsNumber: 'long' } }, { advancedParam: { textConfig: 'long' } }],
  ['tone', { textConfig: { ...textConfig, tone: '幽默' } }, { advancedParam: { tone: '幽默' } }],
  ['audience', { textConfig: { ...textConfig, audience: '邻居' } }, { advancedParam: { target: '邻居' } }],
  ['no notes', { aiRemark: 'no' }, { isCreateNote: false, cardNoteLength: 'no' }],
  ['long notes', { aiRemark: 'long' }, { cardNoteLength: 'long', advancedParam: { cardNoteLength: 'long' } }],
  [
    'the web in place of files',
    { mainContentConfig: { ...mainContentConfig, type: 'base', isOnlineSearch: true } },
    { search: true, advancedParam: { baseType: 'base', fileUrls: [] } },
  ],
  [
    'a kind of deck',
    { askParamsCopy: { ...askParamsCopy, taskType: 'thesis_defense' } },
    { taskType: 'thesis_defense' },
  ],
])('%s', (_what, change, expected) =>
  expect(getGengrationParams({ ...deck, ...change }, files)).toMatchObject(expected),
)

test('no notes have no length, and what is stored first holds only what the service proposed', () => {
  // The key has to be absent inside advancedParam, while the outer cardNoteLength still says "no".
  expect(getGengrationParams({ ...deck, aiRemark: 'no' }, []).advancedParam).not.toHaveProperty('cardNoteLength')
  // Settings left from a former deck. The reply proposes an audience, so "家长" replaces "幼儿", but
  // it proposes no tone, so "幽默" stays in the deck. The first save then leaves that tone out, as
  // it came from the user and not from the service, yet keeps the length "short".
  const before = { ...usualSettings, textConfig: { wordsNumber: 'short', tone: '幽默', audience: '幼儿' } }
  const next = deckOf(reply, request, before)
  expect(next.textConfig).toEqual({ wordsNumber: 'short', tone: '幽默', audience: '家长' })
  const { advancedParam } = firstSaveParams(next, files)
  expect(advancedParam).toMatchObject({ target: '家长', textConfig: 'short' })
  expect(advancedParam).not.toHaveProperty('tone')
})

// Covers no reply, a reply that is no object, and one whose fields have the wrong types. None may
// throw; without a usable id the outline gets -1.
test.each([undefined, 'text', { chapters: 'none', title: ['x'], generateParam: 1 }])(
  'a broken reply (%j) is an empty outline',
  (broken) =>
    expect(deckOf(broken, request, usualSettings)).toMatchObject({ outlineId: -1, outline: [], generateParam: {} }),
)
