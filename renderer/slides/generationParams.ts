/** What the service is sent for an outline and its deck. */
import type { OutlineParameters, PptChapter, PptGenerationParams, PptOutlineRequest } from '../../shared/service/slides'
import type { Id } from '../../shared/service/endpoint'
import { asItCame } from '../../shared/nulls'
import { asFields, asList, firstText } from '../conversation'
import { readChapters, type Titles } from './outline'

/** Length of the speaker notes. */
export type AiRemark = 'no' | 'short' | 'middle' | 'long'

/** How a deck is made of its outline. */
export interface DeckSettings {
  /** The service spells the middle length "middel". Tone and audience: a key of their tables, or any text. */
  textConfig: { wordsNumber: string; tone: string; audience: string }
  aiRemark: AiRemark
  mainContentConfig: {
    /** "docs": of the reference files. */
    type: 'base' | 'docs'
    isOnlineSearch: boolean
    docs: { type: 'noExpand' | 'expand' }
  }
}

export const usualSettings: DeckSettings = {
  textConfig: { wordsNumber: 'middel', tone: '', audience: '' },
  aiRemark: 'middle',
  mainContentConfig: { type: 'base', isOnlineSearch: false, docs: { type: 'noExpand' } },
}

/** An outline with its settings, and what it was asked with. */
export interface Deck extends DeckSettings {
  /** -1: the service knows none yet. */
  outlineId: Id
  titles: Titles
  outline: PptChapter[]
  /** Travels back unchanged. */
  generateParam: OutlineParameters
  askParamsCopy: {
    pptLanguage: string
    inputPrompt: string
    advancedTextCreateKeys: string[]
    commandRequire: string
    commandRequireKeys: string[]
    /** JSON. */
    editorValue: string
    taskType: string
  }
}

/** Asks for the outline of a report. */
export const outlineRequest = (title: string, fileUrls: string[], { aiRemark }: DeckSettings): PptOutlineRequest => ({
  degree: '',
  targetLanguage: 'cn',
  search: false,
  createModel: 'command',
  chapterCount: 6,
  fileUrls,
  command: '请帮我写一个{{key}}',
  keys: [`[${title}]`],
  commandRequire: '',
  requiredKeys: [],
  taskType: '',
  cardNoteLength: aiRemark,
})

/** The outline that came for a request. What the reply doesn't propose stays as it was set. */
export function deckOf(reply: unknown, request: PptOutlineRequest, settings: DeckSettings): Deck {
  const { id, title, subTitle, chapters, generateParam } = asFields(reply) ?? {}
  const parameters: OutlineParameters = asItCame(asFields(generateParam)) ?? {}
  const { target, tone } = asFields(parameters.advanceConfig) ?? {}
  const { textConfig, mainContentConfig } = settings
  return {
    ...settings,
    textConfig: {
      ...textConfig,
      audience: firstText(target) || textConfig.audience,
      tone: firstText(tone) || textConfig.tone,
    },
    mainContentConfig: { ...mainContentConfig, type: 'docs', isOnlineSearch: false },
    outlineId: typeof id === 'number' ? id : firstText(id) || -1,
    titles: { title: firstText(title), subTitle: firstText(subTitle) },
    outline: readChapters(chapters),
    generateParam: parameters,
    askParamsCopy: {
      pptLanguage: request.targetLanguage,
      inputPrompt: request.command,
      advancedTextCreateKeys: request.keys,
      commandRequire: request.commandRequire,
      commandRequireKeys: request.requiredKeys,
      editorValue: JSON.stringify(''),
      taskType: request.taskType,
    },
  }
}

const textsOf = (list: unknown): string[] => asList(list).map((text) => firstText(text))
const remarks: readonly string[] = ['no', 'short', 'middle', 'long'] satisfies AiRemark[]

/** An outline that was stored, maybe by another client, with the addresses of its reference files. */
export function storedDeck(stored: unknown): { deck: Deck; fileUrls: string[] } {
  const { outline, targetLanguage, cardNoteLength, search, advancedParam, taskType } = asFields(stored) ?? {}
  const { input, ...written } = asFields(outline) ?? {}
  const { textConfig, tone, target, baseType, ...asked } = asFields(advancedParam) ?? {}
  const request: PptOutlineRequest = {
    ...outlineRequest('', [], usualSettings),
    targetLanguage: firstText(targetLanguage) || 'cn',
    command: firstText(input, asked.command),
    keys: textsOf(asked.keys),
    commandRequire: firstText(asked.commandRequire),
    requiredKeys: textsOf(asked.requiredKeys),
    taskType: firstText(taskType),
  }
  const deck = deckOf(written, request, usualSettings)
  return {
    deck: {
      ...deck,
      textConfig: {
        wordsNumber: firstText(textConfig, deck.textConfig.wordsNumber),
        tone: firstText(tone),
        audience: firstText(target),
      },
      aiRemark: remarks.includes(firstText(cardNoteLength)) ? (cardNoteLength as AiRemark) : 'middle',
      mainContentConfig: {
        ...deck.mainContentConfig,
        type: baseType === 'docs' ? 'docs' : 'base',
        isOnlineSearch: search === true,
      },
      askParamsCopy: {
        ...deck.askParamsCopy,
        editorValue: firstText(asked.editorValue, deck.askParamsCopy.editorValue),
      },
    },
    fileUrls: textsOf(asked.fileUrls).filter(Boolean),
  }
}

/** @param fileUrls of the reference files */
export function getGengrationParams(deck: Deck, fileUrls: string[]): PptGenerationParams {
  const { titles, outline, outlineId, generateParam, textConfig, aiRemark, mainContentConfig, askParamsCopy } = deck
  const { pptLanguage, inputPrompt, taskType } = askParamsCopy
  return {
    outline: { ...titles, chapters: outline, input: inputPrompt, id: outlineId, generateParam },
    targetLanguage: pptLanguage,
    isCreateNote: aiRemark !== 'no',
    cardNoteLength: aiRemark,
    search: mainContentConfig.isOnlineSearch,
    advancedParam: {
      baseType: mainContentConfig.type,
      textConfig: textConfig.wordsNumber,
      tone: textConfig.tone,
      target: textConfig.audience,
      fileUrls: mainContentConfig.type === 'docs' ? fileUrls : [],
      command: inputPrompt,
      keys: askParamsCopy.advancedTextCreateKeys,
      commandRequire: askParamsCopy.commandRequire,
      requiredKeys: askParamsCopy.commandRequireKeys,
      editorValue: askParamsCopy.editorValue,
      ...(aiRemark !== 'no' && { cardNoteLength: aiRemark }),
    },
    ...(taskType && { taskType }),
  }
}

/** As an outline is stored the moment it comes: with what the service proposed, and nothing of former decks. */
export function firstSaveParams(deck: Deck, fileUrls: string[]): PptGenerationParams {
  const params = getGengrationParams(deck, fileUrls)
  const { cardNoteLength: _notes, tone: _tone, target: _target, ...advancedParam } = params.advancedParam
  const { tone, target } = asFields(deck.generateParam.advanceConfig) ?? {}
  return {
    ...params,
    advancedParam: {
      ...advancedParam,
      ...(firstText(tone) && { tone: firstText(tone) }),
      ...(firstText(target) && { target: firstText(target) }),
    },
  }
}
