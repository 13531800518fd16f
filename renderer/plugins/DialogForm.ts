/** One of several forms in a dialog. */
export interface DialogForm<T> {
  /** What it holds; nothing, after a word to the user, when something is missing. */
  getData: () => T | undefined
}
