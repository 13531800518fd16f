/** Fills the places of the chat page: a feature joins it with its line in a list here. `chat/places.ts` tells of each. */
import { type ChatPlaces, CompanionParts, Notes, NotesEntry, openNotes, ReportParts } from '../chat'
import { EditorOverlay, openVedrix, writeInEditor } from '../editor'
import { choosePluginOfAgent, PluginButton, pluginHintAtom, PluginManager, refuseUnfilled } from '../plugins'
import { makeSlides, PptTemplatePicker, refuseSlides, SlidesAction } from '../slides'
import { createBook, FilmActions, films, MultiModeModal } from '../media'
import { openReaderWithFiles, ReaderFiles, ReadingHistoryList } from '../space'
import { SpokenInput } from '../speech'

/**
 * `satisfies` checks every place against ChatPlaces but keeps the narrower type of this object, so
 * a misspelled or wrongly typed place fails to compile. Places that hold a list can take several
 * features, and an empty list such as `composer.below` keeps its place with nothing in it. The
 * other places take a single value, so a second feature there would have to replace the first;
 * `preparations` is keyed, with one function for each name.
 */
export const chatPlaces = {
  composer: {
    above: [PluginManager],
    attachments: [ReaderFiles],
    menu: [NotesEntry],
    tools: [PluginButton, SpokenInput],
    below: [],
    hint: pluginHintAtom,
    beforeQuestion: choosePluginOfAgent,
    hasWorkflowOptions: true,
    preparations: { help_read: openReaderWithFiles },
  },
  answers: {
    above: [],
    instead: [],
    below: [ReportParts, CompanionParts],
    actions: [FilmActions, SlidesAction],
    makeSlides,
    films,
  },
  dialogs: [Notes, MultiModeModal, EditorOverlay],
  refusals: [refuseUnfilled, refuseSlides],
  openNotes,
  openVedrix,
  writingEditor: writeInEditor,
  createBook,
  readingHistory: ReadingHistoryList,
  slideTemplates: PptTemplatePicker,
} satisfies ChatPlaces

export { ReaderActions } from '../chat'
export { MultiModeModal } from '../media'
export { PptOutlinePanel } from '../slides'
