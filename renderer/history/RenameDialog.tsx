/*
 * Asks for a new name and sends it. submit checks the text, closes the dialog and hands over to
 * rename, which runs on without the dialog and so tells its outcome in popups. Unless the call
 * throws, the list is then loaded again, and after a success other pages are told to do the same.
 */
import { Input, Modal } from 'antd'
import { useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { listedName, refreshConversations, renameConversation } from '../conversationList'
import { popups } from '../shell/popups'
import { tellChange } from './tellChange'
import { againstSlips } from '../shell/ui/floating/againstSlips'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'

const NAME_LENGTH = 30

interface RenameDialogProps {
  item: ChatListItem
  onClose: () => void
}

/** The list has the new name at once. */
export function RenameDialog({ item, onClose }: RenameDialogProps) {
  useFocusReturn()
  // Cut to the limit of the input: a title of 40 characters starts as its first 30, and that
  // counts as unchanged.
  const former = listedName(item).slice(0, NAME_LENGTH)
  const [text, setText] = useState(former)
  const submit = (): void => {
    const name = text.trim()
    // Blanks alone are no name; the dialog then stays open.
    if (!name) return void popups.message.error('请输入新名称')
    onClose()
    void rename(item, name)
  }
  return (
    <Modal
      open
      width={426}
      centered
      title="编辑对话名称"
      okText="确定"
      cancelText="取消"
      {...againstSlips(text !== former)}
      onOk={submit}
      onCancel={onClose}
      afterOpenChange={(isOpen) => isOpen && document.getElementById('conversation-name')?.focus()}
    >
      <Input
        id="conversation-name"
        aria-label="输入新名称"
        placeholder="输入新名称"
        maxLength={NAME_LENGTH}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onFocus={({ target }) => target.select()}
        onPressEnter={(event) => {
          // With an input method, Enter may only confirm the characters being composed and must
          // not send the name yet.
          if (event.nativeEvent.isComposing) return
          // else the key also presses the button that gets the focus back
          event.preventDefault()
          submit()
        }}
      />
    </Modal>
  )
}

async function rename(item: ChatListItem, name: string): Promise<void> {
  try {
    // A false result still goes on to the reload below; only a thrown error returns before it.
    if (await renameConversation(item, name)) {
      void popups.message.success('修改成功')
      tellChange()
    } else void popups.message.warning('当前对话不存在')
  } catch (error) {
    console.error('重命名失败:', error)
    return void popups.message.error('重命名失败')
  }
  // failing, the list says so itself
  refreshConversations({ changed: true }).catch(() => {})
}
