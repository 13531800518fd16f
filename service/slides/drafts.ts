/*
 * Makes a conversation that already has a slide outline, with chapters from the same
 * `outlineAbout` that serves new requests.
 */
import { type Conversation, makeConversation } from '../conversations/store'
import { outlineAbout } from './outline'

/** Its outline was stored by another client. */
const SLIDES = 2

export function storedOutline(at: number): Conversation {
  const conversation = makeConversation('社区图书角的介绍', at)
  conversation.specialType = SLIDES
  const { title, chapters } = outlineAbout('社区图书角')
  const command = '帮我生成一份PPT，主题是{{key}}'
  // The outline carries the conversation's own id. `input` and `command` hold the same sentence
  // with `{{key}}` still unfilled; the topic that belongs there stands in `keys`.
  conversation.slides = {
    outline: { id: conversation.id, title, subTitle: '邻居们的书房', chapters, input: command, generateParam: {} },
    targetLanguage: 'cn',
    isCreateNote: true,
    cardNoteLength: 'short',
    search: true,
    advancedParam: {
      baseType: 'base',
      textConfig: 'long',
      tone: '友好',
      target: '街道办事处',
      fileUrls: [],
      command,
      keys: ['社区图书角'],
      commandRequire: '',
      requiredKeys: [],
      editorValue: '[]',
      cardNoteLength: 'short',
    },
  }
  return conversation
}
