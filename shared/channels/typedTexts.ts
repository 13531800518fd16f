import type { TextChange } from '../textChange'

/** Something that was typed on the desk and isn't sent or saved yet. */
export interface TypedText {
  /** The part of the desk that keeps it, such as "chat". */
  room: string
  /** Where it belongs in that room. It names the account, so that no other one finds the text. */
  place: string
  /** In a form that only its room knows. */
  text: string
}

/**
 * A text by how it differs from the one at the same position in the room's last message. To send a long document whole
 * every second would hold up the keys.
 */
export interface ChangedText {
  place: string
  change: TextChange
}

export interface TypedTextRequests {
  /** What this tab held before it was loaded again, and what ended desks have left. All of it is this tab's from now on. */
  'typed:take': () => TypedText[]
}
export interface TypedTextNotices {
  /** All texts of a room, in place of its former ones. It counts only after `typed:take`. */
  'typed:keep': (kept: { room: string; texts: ChangedText[] }) => void
  /** The answer to `typed:write`. */
  'typed:written': () => void
}
export interface TypedTextPushes {
  /** The page is about to be closed, and sends what it hasn't sent yet. */
  'typed:write': () => void
}
