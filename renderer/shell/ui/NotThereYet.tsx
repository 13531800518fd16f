import { StateNotice } from './StateNotice'

interface NotThereYetProps {
  what: string
  /** What the user can do meanwhile, as a sentence. */
  instead?: string
}

/** In place of a screen that the product doesn't have yet. */
export const NotThereYet = ({ what, instead }: NotThereYetProps) => (
  <>
    <h1 className="visually-hidden">{what}</h1>
    <StateNotice kind="empty" title={`${what}功能尚未开放`} advice={instead} />
  </>
)
