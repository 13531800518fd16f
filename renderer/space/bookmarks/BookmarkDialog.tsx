/*
 * Asks for the name and address of a bookmark, new or existing. The form holds the input and
 * checks it; only values that pass reach onSave, joined with the id the dialog was given. Saving
 * doesn't close the dialog by itself: the parent has to unmount it.
 */
import { Form, Input, Modal } from 'antd'
import { type KeyboardEvent, useState } from 'react'
import type { Bookmark } from '../../../shared/channels/tabs'
import { againstSlips } from '../../shell/ui/floating/againstSlips'
import { useFocusReturn } from '../../shell/ui/floating/useFocusReturn'

interface BookmarkDialogProps {
  /** Without an id it is a new one. */
  bookmark: Partial<Bookmark>
  /**
   * The id is undefined for a new bookmark, which is how the receiver tells adding from editing.
   */
  onSave: (bookmark: Pick<Bookmark, 'title' | 'url'> & { id?: string }) => void
  onClose: () => void
}

export function BookmarkDialog({ bookmark, onSave, onClose }: BookmarkDialogProps) {
  useFocusReturn()
  const [form] = Form.useForm<Pick<Bookmark, 'title' | 'url'>>()
  // The defaults let an untouched new bookmark count as unchanged, since empty text is compared
  // with empty text and not with undefined.
  const { id, title = '', url = '' } = bookmark
  // Compared with the starting values at each input, so typing the old text back makes it false
  // again.
  const [isChanged, setChanged] = useState(false)
  const saveByKey = (event: KeyboardEvent): void => {
    // else the button that gets the focus back is pressed as well
    event.preventDefault()
    // Takes the same way as the save button: the rules are checked first, and onFinish runs only
    // when they hold.
    form.submit()
  }
  return (
    <Modal
      open
      title={id ? '编辑书签' : '添加书签'}
      okText="保存"
      cancelText="取消"
      {...againstSlips(isChanged)}
      onOk={() => form.submit()}
      onCancel={onClose}
    >
      <Form
        form={form}
        layout="vertical"
        initialValues={{ title, url }}
        onValuesChange={(_change, values) => setChanged(values.title !== title || values.url !== url)}
        onFinish={(values) => onSave({ ...values, id })}
      >
        <Form.Item name="title" label="名称" rules={[{ required: true, whitespace: true, message: '请输入名称' }]}>
          <Input autoFocus onPressEnter={saveByKey} />
        </Form.Item>
        <Form.Item name="url" label="网址" rules={[{ required: true, type: 'url', message: '请输入完整的网址' }]}>
          <Input placeholder="https://" onPressEnter={saveByKey} />
        </Form.Item>
      </Form>
    </Modal>
  )
}
