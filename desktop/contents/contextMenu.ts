/*
 * Turns the page's account of a right click into the parameters a host expects for a context menu.
 * Position, address and edit flags are worked out from the page's details and the state of
 * `contents`; the remaining added fields are fixed neutral values.
 */
import type { ContextMenuParams } from 'electron'
import type { ContextMenuDetails } from '../inside/parameters'
import type { WebContents } from './webContents'

/** Completes what the page tells to the shell's own description of a right click. */
export function contextMenuParameters(contents: WebContents, details: ContextMenuDetails): Partial<ContextMenuParams> {
  const { isEditable, selectionText } = details
  // The page counts in its own zoomed units, the host in those of the view: at zoom 1.5, an x of
  // 101 becomes 151.5 and is rounded to 152. `copyImageAt` divides by the same factor to get back.
  const zoom = contents.getZoomFactor()
  const hasSelection = selectionText !== ''
  // The details are spread first, so that the fields after them win, as `x` and `y` must.
  return {
    ...details,
    x: Math.round(details.x * zoom),
    y: Math.round(details.y * zoom),
    pageURL: contents.getURL(),
    frameURL: '',
    frameCharset: 'UTF-8',
    frame: null,
    suggestedFilename: '',
    misspelledWord: '',
    dictionarySuggestions: [],
    selectionRect: { x: 0, y: 0, width: 0, height: 0 },
    selectionStartOffset: 0,
    spellcheckEnabled: false,
    formControlType: 'none',
    menuSourceType: 'mouse',
    mediaFlags: {
      inError: false,
      isPaused: false,
      isMuted: false,
      hasAudio: false,
      isLooping: false,
      isControlsVisible: false,
      canToggleControls: false,
      canPrint: false,
      canSave: false,
      canShowPictureInPicture: false,
      isShowingPictureInPicture: false,
      canRotate: false,
      canLoop: false,
    } as ContextMenuParams['mediaFlags'],
    editFlags: {
      canUndo: isEditable,
      canRedo: isEditable,
      canCut: isEditable && hasSelection,
      canCopy: hasSelection,
      canPaste: isEditable,
      canDelete: isEditable && hasSelection,
      canSelectAll: true,
      canEditRichly: false,
    },
  }
}
