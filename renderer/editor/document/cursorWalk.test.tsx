/**
 * A user writes with real keys, pastes and inserts at random, while files arrive late and in any order. Whatever happens:
 * 1. Cursor, selection and focus move only by what the user does.
 * 2. Every letter, file and answer stands where it was put.
 * 3. The next letter goes on with what was written last, in its line, and never with the line behind it.
 *
 * Each of them has a Chinese character of its own. `VITE_WALKS=100` in the environment tries more seeds.
 */
import type { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import type { ResolvedPos } from '@tiptap/pm/model'
import { NodeSelection } from '@tiptap/pm/state'
import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import { replaceSelection } from './edits'
import { EditorPage } from './EditorPage'
import { uploadsOf } from './files/fileHandler'
import { contextOf } from './instanceContext'

/**
 * Seeds run from 1 up to this number, and a seed repeats the same choices.
 */
const WALKS = Number(import.meta.env.VITE_WALKS ?? 6)
const STEPS = 60

const PHOTO = `data:image/png;base64,${'iVBORw0K'.repeat(501)}`
/**
 * Latin letters, digits and file endings are no signs. `match` and `matchAll` start at the
 * beginning of a text, so sharing one global pattern is harmless.
 */
const HAN = /\p{Script=Han}/gu
/**
 * The bits that the DevTools protocol uses for modifiers in key events.
 */
const [CTRL, SHIFT] = [2, 8]
const CODES: Record<string, number | undefined> = {
  Enter: 13,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
}

/** Resolves when the page has handled the key. */
async function press(key: string, modifiers = 0): Promise<void> {
  const windowsVirtualKeyCode = CODES[key]
  // Enter needs a text to break a line, the other named keys have none, and a letter is its own.
  const text = windowsVirtualKeyCode ? (key === 'Enter' ? '\r' : undefined) : key
  const event = { key, windowsVirtualKeyCode, modifiers }
  // Both events go out without waiting for each other, so several presses can be under way in
  // their order while the page is still busy.
  await Promise.all([
    cdp().send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', text, ...event }),
    cdp().send('Input.dispatchKeyEvent', { type: 'keyUp', ...event }),
  ])
}

const pause = (time = 0): Promise<void> => new Promise((resolve) => setTimeout(resolve, time))

/**
 * Blocks the page's thread on purpose: keys pile up and are then handled close together.
 */
function beBusy(time: number): void {
  for (const end = performance.now() + time; performance.now() < end;);
}

/** What may stand beside the selection within its line: a letter, or nothing. */
interface Neighbours {
  before: readonly string[]
  after: readonly string[]
}
/**
 * Stands for a list that holds any letter. Adding to it gives the same list, so what accepts
 * anything goes on doing so.
 */
const ANYTHING = Object.assign([''], { includes: () => true, concat: () => ANYTHING })
/**
 * The empty string means that no letter stands on that side within the line.
 */
const NOTHING = ['']

/**
 * Plays the user and keeps a model of what must come of it. A deed changes the model and the
 * editor side by side, then `check` compares them. Where the outcome can't be foretold, as after
 * an arrow key, the model takes the selection over from the editor.
 */
class Walk {
  readonly log: string[] = []
  /** What the document must hold, in its order, and which of it is selected. */
  private signs: string[] = []
  /**
   * Counted in signs, not in document positions: with three signs, 1 to 2 selects the second.
   * Where both are equal, it is a cursor.
   */
  private selection = { from: 0, to: 0 }
  private neighbours: Neighbours = { before: ANYTHING, after: ANYTHING }
  /** What was typed beside the text. */
  private readonly fields = new Map<HTMLElement, string>()
  private focused?: Element | null
  /**
   * Uploads that are still under way. They settle when `end` is called, so the walk decides when
   * and in which order files arrive.
   */
  private readonly uploads: { name: string; end: (isStored: boolean) => void }[] = []
  private count = 0
  private state: number

  constructor(
    seed: number,
    private readonly editor: Editor,
  ) {
    // Spreads neighbouring seeds far apart, so that their first choices differ.
    this.state = Math.imul(seed, 0x9e3779b1)
    const upload = (name: string, address: string) =>
      new Promise((resolve, reject) =>
        this.uploads.push({
          name,
          end: (isStored) => (isStored ? resolve({ code: 200, message: address }) : reject(new Error('no'))),
        }),
      )
    const attachmentApiService = {
      uploadAttachment: ({ name }: File) => upload(name, `http://localhost:1/${name}`),
      uploadFromUrl: (address: string) => upload(address, `${address}?stored`),
    }
    contextOf(editor).set({ chatId: 1, services: { attachmentApiService } as never })
    // The walks share one editor: files left from the walk before must not be retried in this one.
    uploadsOf(editor).queue.clear()
    const texts = Array.from({ length: 40 }, () => `<p>${this.next()}${this.next()}</p>`)
    // 40 paragraphs with two signs and two list items with one make 82, so the first sign that the
    // user writes is the 83rd.
    editor.commands.setContent(`${texts.join('')}<ul><li><p>${this.next()}</p></li><li><p>${this.next()}</p></li></ul>`)
    this.signs = this.read().signs
    // The focus comes first, because `takeSelection` notes the focused element as the one to
    // expect.
    editor.view.focus()
    this.takeSelection()
    for (const field of document.querySelectorAll('input, textarea'))
      this.fields.set(field as HTMLElement, (field as HTMLInputElement).value)
  }

  /**
   * No sign is given out twice in a walk, so a letter that is lost, doubled or misplaced shows up
   * in the comparison.
   */
  private next = (): string => String.fromCodePoint(0x4e00 + this.count++)

  /**
   * Gives 0 up to `limit` - 1, and 0 for a limit of 0. The numbers follow from the seed alone, so
   * a failing walk can be run again.
   */
  private below(limit: number): number {
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0
    return Math.floor((this.state / 2 ** 32) * limit)
  }

  private pick = <T,>(list: readonly T[]): T => list[this.below(list.length)]!

  private get isInText(): boolean {
    return this.focused === this.editor.view.dom
  }

  /** Headings stay whole: what is put into one may come behind it. */
  private get isInHeading(): boolean {
    return this.editor.isActive('heading')
  }

  /**
   * Translates the editor's state into the model's terms: signs in their order, and the selection
   * as numbers of signs before it.
   */
  private read() {
    const { doc, selection } = this.editor.state
    const found: { sign: string; at: number }[] = []
    let start: number | undefined
    doc.descendants(({ text, attrs, isTextblock }, at) => {
      if (isTextblock) start ??= at
      // A picture counts by the signs in its `alt`, all at the position of the picture itself.
      const content = text ?? String(attrs.alt ?? '')
      for (const { 0: sign, index } of content.matchAll(HAN)) found.push({ sign, at: text ? at + index : at })
    })
    // In a first paragraph with two signs they stand at 1 and 2. A cursor at 2 has one sign before
    // it, a cursor at 3 has two.
    const before = (place: number): number => found.filter(({ at }) => at < place).length
    const lettersBeside = ($at: ResolvedPos, start: number, end: number): string[] =>
      $at.parent.isTextblock ? ($at.parent.textBetween(start, end).match(HAN) ?? []) : []
    const { $from, $to } = selection
    return {
      before: lettersBeside($from, 0, $from.parentOffset).at(-1) ?? '',
      after: lettersBeside($to, $to.parentOffset, $to.parent.content.size)[0] ?? '',
      signs: found.map(({ sign }) => sign),
      from: before(selection.from),
      to: before(selection.to),
      start: before(start!),
    }
  }

  check(): void {
    const { signs, selection, focused, fields } = this
    // Shows up to three signs before the selection to keep a failure readable: of five signs with
    // the last selected, it gives the second to fourth and then the fifth in brackets.
    const selected = (from: number, to: number, list: readonly string[]): string =>
      `${list.slice(Math.max(0, from - 3), from).join('')}[${list.slice(from, to).join('')}]`
    const now = this.read()
    expect(
      {
        text: now.signs.join(''),
        selected: selected(now.from, now.to, now.signs),
        focus: document.activeElement?.ariaLabel,
        fields: [...fields.keys()].map((field) => (field as HTMLInputElement).value),
      },
      this.log.join('\n'),
    ).toEqual({
      text: signs.join(''),
      selected: selected(selection.from, selection.to, signs),
      focus: focused?.ariaLabel,
      fields: [...fields.values()],
    })
    const { before, after } = this.neighbours
    if (!before.includes(now.before) || !after.includes(now.after))
      expect.fail(`In its line the selection stands between "${now.before}" and "${now.after}", not between one of
${JSON.stringify(this.neighbours)}\n${this.log.join('\n')}\n${this.editor.getHTML()}`)
    // What was found is the only thing allowed from now on, until a deed says otherwise. A file
    // that arrives later and pushes the cursor into another line is caught by this.
    this.neighbours = { before: [now.before], after: [now.after] }
  }

  /** After the user has moved it. */
  private takeSelection(): void {
    const { from, to } = this.read()
    this.selection = { from, to }
    this.focused = document.activeElement
    this.neighbours = { before: ANYTHING, after: ANYTHING }
  }

  private async goToEnd(): Promise<void> {
    await press('End', CTRL)
    await pause()
    // Set without asking the editor, so that a cursor which doesn't reach the end fails the check.
    this.selection = { from: this.signs.length, to: this.signs.length }
    this.neighbours = { before: ANYTHING, after: NOTHING }
  }

  /** With a picture selected, Enter begins a line beside it; selected together with an empty line before it, none at all. */
  private async leavePicture(): Promise<void> {
    const { editor } = this
    // Called before Enter is pressed, while the outcome of that key would still depend on the
    // picture.
    if (editor.state.selection instanceof NodeSelection || !editor.can().splitBlock()) await this.goToEnd()
  }

  /** In place of what is selected. */
  private put(...signs: string[]): void {
    const { from, to } = this.selection
    // With the second of three signs selected, one new sign takes its place and the cursor stands
    // at 2. Without signs this just deletes the selection and expects an empty line before the
    // cursor, as after Enter.
    this.signs.splice(from, to - from, ...signs)
    const cursor = from + signs.length
    this.selection = { from: cursor, to: cursor }
    this.neighbours.before = [signs.at(-1) ?? '']
  }

  /**
   * The model changes before the key is sent, so a caller may start several of these without
   * awaiting them.
   */
  private type(sign: string): Promise<void> {
    const field = this.focused as HTMLElement
    if (this.isInText) this.put(sign)
    else this.fields.set(field, this.fields.get(field)! + sign)
    return press(sign)
  }

  private paste(html: string, ...files: File[]): void {
    const clipboardData = new DataTransfer()
    if (html) clipboardData.setData('text/html', html)
    for (const file of files) clipboardData.items.add(file)
    // Handlers run before `dispatchEvent` returns. The browser inserts nothing by itself for an
    // event made by script, so what appears is the editor's work.
    this.editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true, bubbles: true }))
  }

  /** What the user can do, wherever the focus is. */
  private readonly deeds: Record<string, () => unknown> = {
    type: () => this.type(this.next()),
    'type quickly': async () => {
      if (this.isInText) await this.leavePicture()
      // Not awaited: the letters below have to be on their way before the page has dealt with
      // Enter.
      const keys = [press('Enter')]
      // In the text Enter begins a line, in the title it leads to the first text, and in another
      // field the model stays as it is.
      if (this.isInText) this.put()
      else if (this.focused?.ariaLabel === '标题') {
        // into the first text, behind pictures
        const { start } = this.read()
        this.focused = this.editor.view.dom
        this.selection = { from: start, to: start }
        this.neighbours = { before: NOTHING, after: ANYTHING }
      }
      for (let left = 3; left > 0; left--) keys.push(this.type(this.next()))
      beBusy(30)
      await Promise.all(keys)
    },
    'go elsewhere': () => {
      this.pick([...this.fields.keys(), this.editor.view]).focus()
      this.focused = document.activeElement
    },
    'insert an answer': () => {
      const [one, two] = [this.next(), this.next()]
      const { $from, $to } = this.editor.state.selection
      // Left out where the answer's place can't be foretold: a selection across blocks, or a
      // heading.
      if (!$from.sameParent($to) || this.isInHeading) return
      const answer = this.pick([`${one}${two}`, `${one}\n\n${two}`, `- ${one}\n- ${two}`, `# ${one}\n\n${two}`])
      this.log.push(JSON.stringify(answer))
      replaceSelection(this.editor, answer)
      this.put(one, two)
      // After a list the cursor may also stand in an empty line. Behind it, what followed may have
      // gone to a line of its own, so nothing is accepted there too.
      this.neighbours = { before: answer.startsWith('-') ? [two, ''] : [two], after: this.neighbours.after.concat('') }
    },
  }

  /**
   * Typing is listed twice, which makes it twice as likely as another deed.
   */
  private readonly deedsInText: Record<string, () => unknown> = {
    ...this.deeds,
    'type on': this.deeds.type!,
    move: async () => {
      const [key, modifiers] = this.pick<[string, number]>([
        ['ArrowLeft', 0],
        ['ArrowRight', 0],
        ['ArrowUp', 0],
        ['ArrowDown', 0],
        ['Home', 0],
        ['End', 0],
        ['Home', CTRL],
        ['ArrowLeft', SHIFT],
        ['ArrowRight', SHIFT],
      ])
      this.log.push(`${key} ${modifiers}`)
      await press(key, modifiers)
      // Gives the editor time to hear of the new selection before it is read.
      await pause()
      this.takeSelection()
    },
    'go to the end': () => this.goToEnd(),
    'begin a line': async () => {
      await this.leavePicture()
      this.put()
      await press('Enter')
    },
    'paste a heading and a paragraph': () => {
      const [one, two] = [this.next(), this.next()]
      this.put(one, two)
      this.paste(`<h2>${one}</h2><p>${two}</p>`)
    },
    'compose a word': async () => {
      // it comes beside a picture that is selected
      if (this.editor.state.selection instanceof NodeSelection) return
      const word = this.next()
      this.put(word)
      await cdp().send('Input.imeSetComposition', { text: 'ci', selectionStart: 2, selectionEnd: 2 })
      // A file may arrive while the composition is still open, and must not break it off.
      await this.goOn()
      await cdp().send('Input.insertText', { text: word })
      await pause(60) // until the editor has read it
    },
    'paste a file': () => {
      if (this.isInHeading) return
      const sign = this.next()
      const name = this.pick([`${sign}.png`, `${sign}.txt`])
      // The file's name carries the sign, so the model expects to find it wherever the document
      // shows that name.
      this.put(sign)
      this.neighbours.before = NOTHING
      this.paste('', new File(['a'], name, { type: name.endsWith('png') ? 'image/png' : 'text/plain' }))
    },
    'paste a text with a photo, and undo that': () => {
      const { state, view } = this.editor
      if (!state.selection.empty) return
      // Makes the paste a step of its own, so that undo takes back the paste and not the typing
      // before it.
      view.dispatch(closeHistory(state.tr))
      this.paste(`<p>${this.next()}</p><img src="${PHOTO}" alt="${this.next()}">`)
      this.editor.commands.undo()
      const at = this.uploads.findIndex(({ name }) => name === '图片.png')
      // The upload ends well after its picture was undone. The model never got these signs, so the
      // check fails if the picture comes back.
      if (at >= 0) this.uploads.splice(at, 1)[0]!.end(true)
      this.neighbours = { before: ANYTHING, after: ANYTHING }
    },
    'undo, and do it again': async () => {
      this.editor.commands.undo()
      // Something may happen to a file between the two. After the redo, the model's signs must
      // still be there unchanged.
      await this.goOn()
      this.editor.commands.redo()
      this.takeSelection()
    },
    'paste a picture of the web': () => {
      if (this.isInHeading) return
      const sign = this.next()
      this.put(sign)
      this.neighbours.before = NOTHING
      this.paste(`<img src="http://localhost:1/${sign}.png" alt="${sign}">`)
    },
  }

  /** A file arrives, or fails and is tried again. */
  private async goOn(): Promise<void> {
    const { queue } = uploadsOf(this.editor)
    const failed = queue.files.getState().filter(({ status }) => status === 'failed')
    if (failed.length > 0 && this.below(2) === 0) return queue.retry(this.pick(failed).id)
    // Any of the waiting uploads may be next, whatever their order. With none waiting, the splice
    // gives nothing and the step ends here.
    const [upload] = this.uploads.splice(this.below(this.uploads.length), 1)
    if (!upload) return
    // Three of four succeed.
    const isStored = this.below(4) > 0
    this.log.push(`${upload.name} ${isStored ? 'arrives' : 'fails'}`)
    upload.end(isStored)
    await pause()
  }

  async step(): Promise<void> {
    // One step in four belongs to the files, the others to the user.
    if (this.below(4) === 0) await this.goOn()
    else {
      const [name, deed] = this.pick(Object.entries(this.isInText ? this.deedsInText : this.deeds))
      this.log.push(name.toUpperCase())
      await deed()
    }
    // Lets work that was put off for a moment finish before the comparison.
    await pause()
    this.check()
  }
}

test(
  'cursor and focus are the user’s, and everything stands where it was put',
  { timeout: WALKS * 20_000 },
  async () => {
    let editor!: Editor
    showForTest(
      <>
        <input aria-label="提问" />
        <EditorPage onEditorCreate={(created) => (editor = created)} />
      </>,
    )
    await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
    await press('End') // others would overtake the first one, which waits for a connection
    for (let seed = 1; seed <= WALKS; seed++) {
      // The constructor replaces the whole text, so a walk doesn't build on the document of the
      // one before.
      const walk = new Walk(seed, editor)
      for (let step = 0; step < STEPS; step++) await walk.step()
    }
  },
)
