/*
 * Copies the question's whole text, with a success message handed to copyWhole.
 */
import { copyWhole } from '../../markdown'
import { ActionButton } from './ActionButton'

export const CopyQuestion = ({ text, label = '复制问题' }: { text: string; label?: string }) => (
  <ActionButton action="copy" label={label} onClick={() => copyWhole(text, '复制成功')} />
)
