import { resolve } from 'node:path'
import type {
  MessageBoxOptions,
  MessageBoxReturnValue,
  OpenDialogOptions,
  OpenDialogReturnValue,
  SaveDialogOptions,
  SaveDialogReturnValue,
} from 'electron'
import { app } from '../app/app'
import { record } from '../record'
import { guarded } from '../shellObject'

export type Box =
  | { kind: 'message'; options: MessageBoxOptions }
  | { kind: 'open'; options: OpenDialogOptions }
  | { kind: 'save'; options: SaveDialogOptions }
  | { kind: 'error'; options: { title: string; message: string } }

/** The answers that a test has prepared, for the next boxes in their order. */
export const preparedAnswers: unknown[] = []

/** Boxes that stand on the screen until a person answers. */
export const openBoxes: { id: number; box: Box; answer: (answer: unknown) => void }[] = []
let lastId = 0
let attended = false

/** From now on somebody can see the boxes. Until then each is closed at once, as by its escape key. */
export function attendBoxes(): void {
  attended = true
}

const askPerson = (box: Box, signal?: AbortSignal): Promise<unknown> =>
  new Promise((resolve) => {
    const id = ++lastId
    const answer = (value: unknown): void => {
      const position = openBoxes.findIndex((open) => open.id === id)
      if (position >= 0) openBoxes.splice(position, 1)
      resolve(value)
    }
    openBoxes.push({ id, box, answer })
    signal?.addEventListener('abort', () => answer({}))
  })

async function show<Answer>(box: Box, closed: Answer, signal?: AbortSignal): Promise<Answer> {
  if (signal?.aborted) return closed
  record(`dialog.${box.kind}`, box.options)
  if (preparedAnswers.length > 0) return { ...closed, ...(preparedAnswers.shift() as Answer) }
  return attended ? { ...closed, ...((await askPerson(box, signal)) as Answer) } : closed
}

/** Thrown by a synchronous box: this process also serves the person who is to answer, and can't stand still. */
class Unanswered {
  constructor(readonly answer: Promise<unknown>) {}
}
let repeatable = false

/** Runs host code that may open a synchronous box. It runs again from its beginning once the person has answered. */
export async function runWithBoxes(run: () => void): Promise<void> {
  repeatable = true
  try {
    run()
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error
    preparedAnswers.unshift(await error.answer)
    await runWithBoxes(run)
  } finally {
    repeatable = false
  }
}

/** The parent window may be left out in front. */
const optionsOf = <Options>(values: unknown[]): Options => (values.length > 1 ? values[1] : values[0]) as Options

function closedMessage({ buttons = [], cancelId }: MessageBoxOptions): MessageBoxReturnValue {
  const refusing = buttons.findIndex((label) => /^(cancel|no|取消|否)$/i.test(label))
  return { response: cancelId ?? Math.max(refusing, 0), checkboxChecked: false }
}

export const dialog = guarded('dialog', {
  showMessageBox(...values: unknown[]): Promise<MessageBoxReturnValue> {
    const options = optionsOf<MessageBoxOptions>(values)
    return show({ kind: 'message', options }, closedMessage(options), options.signal)
  },
  showMessageBoxSync(...values: unknown[]): number {
    const options = optionsOf<MessageBoxOptions>(values)
    const prepared = preparedAnswers.shift() as MessageBoxReturnValue | undefined
    if (!prepared && attended && repeatable) throw new Unanswered(askPerson({ kind: 'message', options }))
    record('dialog.message', options)
    return (prepared ?? closedMessage(options)).response
  },
  showOpenDialog(...values: unknown[]): Promise<OpenDialogReturnValue> {
    return show(
      { kind: 'open', options: optionsOf<OpenDialogOptions>(values) ?? {} },
      { canceled: true, filePaths: [] },
    )
  },
  async showSaveDialog(...values: unknown[]): Promise<SaveDialogReturnValue> {
    const options = optionsOf<SaveDialogOptions>(values) ?? {}
    const inDownloads = (path: string): string => resolve(app.getPath('downloads'), path)
    const box: Box = { kind: 'save', options: { ...options, defaultPath: inDownloads(options.defaultPath ?? '') } }
    const { canceled, filePath } = await show(box, { canceled: true, filePath: '' })
    return { canceled, filePath: filePath && inDownloads(filePath) }
  },
  showErrorBox(title: string, message: string): void {
    console.error(`${title}\n${message}`)
    void show({ kind: 'error', options: { title, message } }, undefined)
  },
})
