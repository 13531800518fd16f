/** What the screens of slide generation share, a store a field. */
import { onConversationChange } from '../conversationList'
import { create, type StoreApi, type UseBoundStore } from 'zustand'
import type { Id } from '../../shared/service/endpoint'
import { initialValue, type EditorNode } from './slidePrompt'
import { fieldStore } from '../shell/state/fieldStore'

/**
 * Counted from 1, so that no step is falsy, and in ascending order, so that steps can be compared:
 * GENERATING (5) is greater than OUTLINE (2). A step put in between shifts nothing by itself, as
 * each number is written out.
 */
export enum GenerationProcess {
  ASKING = 1,
  OUTLINE = 2,
  EDIT_OUTLINE = 3,
  SELECT_TEMPLATE = 4,
  GENERATING = 5,
  FINISHED = 6,
}

/** Length of the speaker notes. */
export enum AiRemark {
  NO = 'no',
  SHORT = 'short',
  /**
   * Not the same text as the "middel" that useTextConfigStore starts with, so a value of one can't
   * be used for the other.
   */
  MIDDLE = 'middle',
  LONG = 'long',
}

/**
 * The store as it was, plus an object with one hook for each key of the state, typed as that key's
 * value.
 */
type WithHooks<State> = UseBoundStore<StoreApi<State>> & { use: { [K in keyof State]: () => State[K] } }

/** Adds a hook for each field: `store.use.title()` instead of `store((state) => state.title)`. */
export function createSelectors<State extends object>(store: UseBoundStore<StoreApi<State>>): WithHooks<State> {
  // Read once, when the store is wrapped. A field that is missing from the first state gets no
  // hook, so optional fields need an explicit start value.
  const fields = Object.keys(store.getState()) as (keyof State)[]
  // Each hook selects a single field, so a component renders again only when that field changes.
  // Setters are fields too: `use.setPPTText()` returns the setter and doesn't call it.
  const use = Object.fromEntries(fields.map((field) => [field, () => store((state) => state[field])]))
  // Adds to the store itself and returns that same object, so there is no second store whose state
  // could differ.
  return Object.assign(store, { use: use as WithHooks<State>['use'] })
}

interface PptRequest {
  pptText: string
  setPPTText: (pptText: string) => void
}
/**
 * The empty first call lets the state type be given while TypeScript still infers the rest.
 */
export const usePPTStore = createSelectors(
  create<PptRequest>()((set) => ({ pptText: '', setPPTText: (pptText) => set({ pptText }) })),
)

interface PptSelectValues {
  chapterNum: number
  pptLanguage: string
  pptDegreeValue: string
  setChapterNum: (chapterNum: number) => void
  setPptLanguage: (pptLanguage: string) => void
  setPptDegreeValue: (pptDegreeValue: string) => void
}
/**
 * Not wrapped in createSelectors, so it has no `use`; read it with a selector, as in
 * `usePptSelectValuesStore((state) => state.chapterNum)`.
 */
export const usePptSelectValuesStore = create<PptSelectValues>()((set) => ({
  chapterNum: 6,
  pptLanguage: '',
  pptDegreeValue: '',
  // Zustand merges what set is given into the state, so the other values and the setters stay.
  setChapterNum: (chapterNum) => set({ chapterNum }),
  setPptLanguage: (pptLanguage) => set({ pptLanguage }),
  setPptDegreeValue: (pptDegreeValue) => set({ pptDegreeValue }),
}))

/** "advanced" while the composer is in slide mode. */
export const usePptTabStore = fieldStore('pptActiveTab', 'advanced')
// Of the stores in this module only this one is emptied when the conversation changes; the others
// keep their values until someone sets them.
onConversationChange(() => usePptTabStore.getState().setPptActiveTab(''))
/**
 * The cast gives the field the type of the whole enum, so that the later steps can be set as well.
 */
export const usePptGenProcessStore = fieldStore('process', GenerationProcess.ASKING as GenerationProcess)
export const usePptGenTiltleProcessStore = fieldStore('title', '')
export const usePptQuestionStore = fieldStore('pptQuestion', '')
export const useResetThumbUpStore = fieldStore('resetThumbUpStatus', 'LikeOrDisLike')

// what the user asks for
/** A `taskType` of `suggestTask`. */
export const useTaskTypeStore = fieldStore('taskType', '')
export const useEditorFocusStore = fieldStore('isEditorFocus', false)
export const useEditorValueStore = fieldStore('editorValue', initialValue)
/** Restored from a saved draft. */
export const useEditorValueFromTempStore = fieldStore('editorValueFromTemp', initialValue)
export const useTextNodesStore = fieldStore('textNodes', [] as EditorNode[])
export const useInputPromptStore = fieldStore('inputPrompt', '')
export const useAdvancedTextCreateKeysStore = fieldStore('advancedTextCreateKeys', [] as string[])
export const useCommandRequireStore = fieldStore('commandRequire', '')
export const useCommandRequireKeysStore = fieldStore('commandRequireKeys', [] as string[])
export const useAutoMatchingStore = fieldStore('autoMatching', false)
export const useAdvancedCreateWayStore = fieldStore('createWay', 'command')
/** The last request, to generate again. */
export const useAskParamsCopyStore = fieldStore('askParamsCopy', {
  pptLanguage: 'cn',
  inputPrompt: '',
  advancedTextCreateKeys: [] as string[],
  commandRequire: '',
  commandRequireKeys: [] as string[],
  editorValue: [] as EditorNode[],
  taskType: '',
})

// the outline and how the deck is made from it
/** -1: none yet. */
export const useOutlineIdStore = fieldStore('outlineId', -1 as Id)
/**
 * -1 until there is an outline, then a list. Compare with -1 or use Array.isArray: both -1 and an
 * empty list are truthy, so a plain truth test can't tell them apart.
 */
export const useOutlineStore = fieldStore('outline', -1 as -1 | Record<string, unknown>[])
export const useTitlesStore = fieldStore('titles', { title: '', subTitle: '' })
export const useGenerateParamStore = fieldStore('generateParam', {} as Record<string, unknown>)
/**
 * Has the type that tempSaveAdvanced resolves, undefined included, so test it before use.
 */
export const useAdvancedTempSaveIdStore = fieldStore('advancedTempSaveId', undefined as Id | undefined)
export const useMainContentConfigStore = fieldStore('mainContentConfig', {
  type: 'base' as 'base' | 'docs',
  isOnlineSearch: false,
  docs: { referenceFiles: [] as unknown[], type: 'noExpand' as 'noExpand' | 'expand' },
})
/**
 * A value of its own beside the isOnlineSearch inside mainContentConfig; nothing here carries one
 * over to the other.
 */
export const useIsOnlineSearchStore = fieldStore('isOnlineSearch', false)
/** The service spells the middle length "middel". */
export const useTextConfigStore = fieldStore('textConfig', { wordsNumber: 'middel', tone: '', audience: '' })
export const useAiRemarkStore = fieldStore('aiRemark', AiRemark.MIDDLE as AiRemark)
