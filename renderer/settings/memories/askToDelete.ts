import { popups } from '../../shell/popups'

/** The dialog stays busy until `remove` has ended. */
export const askToDelete = (title: string, remove: () => Promise<void>): void =>
  void popups.modal.confirm({
    title,
    content: '记忆删除后，记录将不可恢复',
    centered: true,
    okText: '删除',
    cancelText: '取消',
    okButtonProps: { danger: true },
    focusable: { autoFocusButton: 'cancel' },
    onOk: remove,
  })
