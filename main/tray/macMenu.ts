/*
 * Builds the menu bar that macOS shows for the application. Nearly all entries carry a `role`, so
 * Electron supplies their behaviour, and the template adds Chinese labels and the order. The one
 * entry with a handler of its own is the checkbox in the window menu, which brings the main window
 * forward. The finished menu is only returned; `initTray` sets it as the application menu.
 */
import { app, Menu, type MenuItemConstructorOptions } from 'electron'
import { showMainWindow } from '../mainWindow/bringForward'

const separator: MenuItemConstructorOptions = { type: 'separator' }

/** The application menu of macOS. */
export function createMacMenu(): Menu {
  return Menu.buildFromTemplate([
    {
      label: app.name,
      submenu: [
        { label: '关于 BranticOndrel', role: 'about' },
        separator,
        { label: '服务', role: 'services' },
        separator,
        { label: '隐藏 BranticOndrel', role: 'hide' },
        { label: '隐藏其他', role: 'hideOthers' },
        { label: '显示全部', role: 'unhide' },
        separator,
        { label: '退出 BranticOndrel', role: 'quit' },
      ],
    },
    { label: '文件', submenu: [{ label: '关闭窗口', role: 'close' }] },
    {
      label: '编辑',
      submenu: [
        { label: '撤销', role: 'undo' },
        { label: '重做', role: 'redo' },
        separator,
        { label: '剪切', role: 'cut' },
        { label: '复制', role: 'copy' },
        { label: '粘贴', role: 'paste' },
        { label: '粘贴并匹配样式', role: 'pasteAndMatchStyle' },
        { label: '删除', role: 'delete' },
        { label: '全选', role: 'selectAll' },
        separator,
        {
          label: '替换',
          submenu: [
            { label: '显示替换', role: 'showSubstitutions' },
            separator,
            { label: '智能引号', role: 'toggleSmartQuotes' },
            { label: '智能破折号', role: 'toggleSmartDashes' },
            { label: '文本替换', role: 'toggleTextReplacement' },
          ],
        },
        {
          label: '语音',
          submenu: [
            { label: '开始朗读', role: 'startSpeaking' },
            { label: '停止朗读', role: 'stopSpeaking' },
          ],
        },
      ],
    },
    {
      label: '窗口',
      submenu: [
        { label: '最小化', role: 'minimize' },
        { label: '缩放', role: 'zoom' },
        separator,
        {
          label: 'BranticOndrel',
          type: 'checkbox',
          checked: true,
          click: (entry) => {
            // Electron flips a checkbox item before it calls the handler, so a click on the ticked
            // entry has just cleared it. Setting it back keeps the tick however often the entry is
            // chosen: it marks the window and isn't a switch.
            entry.checked = true
            showMainWindow()
          },
        },
      ],
    },
    { label: '帮助', role: 'help', submenu: [] },
  ])
}
