import { Menu, type ContextMenuParams, type MenuItemConstructorOptions, type WebContents } from 'electron'

type Clicked = Pick<ContextMenuParams, 'editFlags' | 'isEditable' | 'mediaType' | 'selectionText' | 'x' | 'y'>

/** The entries that make sense for what was clicked; the list may be empty. */
function contextMenuEntries(page: WebContents, clicked: Clicked, inspect: boolean): MenuItemConstructorOptions[] {
  const { editFlags, isEditable, x, y } = clicked
  const isImage = clicked.mediaType === 'image'
  const isText = isEditable || clicked.selectionText.trim() !== ''
  const entries: MenuItemConstructorOptions[] = [
    { label: '检查元素', visible: inspect, click: () => page.inspectElement(x, y) },
    { type: 'separator', visible: inspect && (isText || isImage) },
    { label: '剪切', visible: isEditable, enabled: editFlags.canCut, click: () => page.cut() },
    { label: '复制', visible: isText, enabled: editFlags.canCopy, click: () => page.copy() },
    { label: '粘贴', visible: isEditable, enabled: editFlags.canPaste, click: () => page.paste() },
    { label: '复制图片', visible: isImage, click: () => page.copyImageAt(x, y) },
  ]
  return entries.filter((entry) => entry.visible)
}

/** Gives a page its right-click menu; `inspect` adds the entry that opens the developer tools. */
export function installContextMenu(page: WebContents, inspect: boolean): void {
  page.on('context-menu', (_event, clicked) => {
    const entries = contextMenuEntries(page, clicked, inspect)
    if (entries.length > 0) Menu.buildFromTemplate(entries).popup()
  })
}
