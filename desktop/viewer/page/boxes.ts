/*
 * Shows the host's open boxes as modal dialogs and sends back what the person answers. Answering
 * doesn't remove a dialog: it stays until a later list from the host lacks its number. Each kind
 * of box is built from the same frame of content, buttons and a cancel action, and differs in the
 * shape of its answer.
 */
import type { MessageBoxOptions, OpenDialogOptions, SaveDialogOptions } from 'electron'
import type { DesktopState } from '../messages'
import { element } from './element'
import { tell, upload } from './host'
import { texts } from './texts'

type OpenBox = DesktopState['boxes'][number]

/**
 * The dialogs now in the document, by the number of their box.
 */
const drawn = new Map<number, HTMLDialogElement>()

export function drawBoxes(boxes: OpenBox[]): void {
  for (const [id, box] of drawn)
    if (!boxes.some((open) => open.id === id)) {
      box.remove()
      drawn.delete(id)
    }
  for (const open of boxes) {
    // A dialog that is already there is left as it is, so a new desktop state doesn't wipe out
    // what the person has typed or ticked.
    if (drawn.has(open.id)) continue
    const box = drawBox(open, (answer) => tell({ type: 'answer', id: open.id, answer }))
    drawn.set(open.id, box)
    document.body.append(box)
    // Must come after the append: showModal throws for an element outside the document.
    box.showModal()
  }
}

function drawBox({ box }: OpenBox, answer: (answer: unknown) => void): HTMLDialogElement {
  switch (box.kind) {
    case 'message':
      return drawMessage(box.options, answer)
    case 'error':
      // Without buttons of its own, an error gets the single OK button.
      return drawMessage({ message: box.options.title, detail: box.options.message }, answer)
    case 'open':
      return box.options.properties?.includes('openDirectory')
        ? drawPath(texts.folder, box.options, (path) => answer({ canceled: !path, filePaths: path ? [path] : [] }))
        : drawFileChoice(box.options, answer)
    case 'save':
      return drawPath(texts.saveAs, box.options, (path) => answer({ canceled: !path, filePath: path }))
  }
}

function drawMessage(options: MessageBoxOptions, answer: (answer: unknown) => void): HTMLDialogElement {
  const { message, detail = '', checkboxLabel, buttons = [], defaultId = 0, cancelId } = options
  const check = element('input', { type: 'checkbox', checked: options.checkboxChecked ?? false })
  // The checkbox is read at the moment of the choice, not when the box is drawn.
  const choose = (response: number): void => answer({ response, checkboxChecked: check.checked })
  const labels = buttons.length > 0 ? buttons : [texts.ok]
  // Escape answers with cancelId, or else with the last button: 2 of three buttons, 0 for a lone
  // OK.
  return dialog(
    [
      element('h1', { textContent: message }),
      element('p', { textContent: detail }),
      ...(checkboxLabel ? [element('label', {}, [check, checkboxLabel])] : []),
    ],
    labels.map((label, index) =>
      element('button', { textContent: label, autofocus: index === defaultId, onclick: () => choose(index) }),
    ),
    () => choose(cancelId ?? labels.length - 1),
  )
}

function drawFileChoice(options: OpenDialogOptions, answer: (answer: unknown) => void): HTMLDialogElement {
  // Extensions png and jpg become ".png,.jpg". The wildcard is dropped, and if nothing else is
  // listed, the empty result restricts nothing.
  const accept = (options.filters ?? [])
    .flatMap(({ extensions }) => extensions)
    .filter((extension) => extension !== '*')
    .map((extension) => `.${extension}`)
  const input = element('input', {
    type: 'file',
    multiple: options.properties?.includes('multiSelections') ?? false,
    accept: accept.join(),
    // The answer waits for the upload, whose result supplies the paths.
    onchange: async () => answer({ canceled: false, filePaths: await upload(input.files ?? []) }),
  })
  const cancel = (): void => answer({ canceled: true, filePaths: [] })
  return dialog(
    [element('h1', { textContent: options.title ?? texts.chooseFiles }), input],
    [element('button', { textContent: texts.cancel, onclick: cancel })],
    cancel,
  )
}

/**
 * An empty path means cancelled to both callers, so pressing OK or Enter in an empty field counts
 * as cancelling.
 */
function drawPath(
  label: string,
  { title, defaultPath = '' }: OpenDialogOptions | SaveDialogOptions,
  answer: (path: string) => void,
): HTMLDialogElement {
  const input = element('input', { type: 'text', value: defaultPath, autofocus: true })
  input.onkeydown = ({ key }) => {
    if (key === 'Enter') answer(input.value)
  }
  return dialog(
    [element('h1', { textContent: title ?? label }), input],
    [
      element('button', { textContent: texts.ok, onclick: () => answer(input.value) }),
      element('button', { textContent: texts.cancel, onclick: () => answer('') }),
    ],
    () => answer(''),
  )
}

function dialog(content: HTMLElement[], buttons: HTMLElement[], cancel: () => void): HTMLDialogElement {
  const box = element('dialog', {}, [...content, element('footer', {}, buttons)])
  // Fires on Escape. The answer is sent, while the element stays up until drawBoxes removes it.
  box.oncancel = (event) => {
    event.preventDefault() // the host closes it
    cancel()
  }
  return box
}
