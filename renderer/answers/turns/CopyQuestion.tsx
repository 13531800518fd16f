import { copyText } from '../../markdown'
import { ActionButton } from './ActionButton'

export const CopyQuestion = ({ text }: { text: string }) => (
  <ActionButton action="copy" label="复制问题" onClick={() => copyText({ text, successText: '复制成功' })} />
)
