/**
 * Holds the viewer's words in Chinese and English, and picks one set when the page loads. The
 * Chinese set is the pattern: through `typeof zh` the type check refuses an English set with a
 * missing or additional entry.
 */
const zh = {
  ok: '确定',
  cancel: '取消',
  chooseFiles: '选择文件',
  folder: '文件夹路径',
  saveAs: '保存到',
  minimize: '最小化',
  maximize: '最大化',
  restore: '还原',
  close: '关闭',
  copy: '已复制到应用中，点击这里也复制到此浏览器',
  pasteByKeys: '浏览器不允许读取剪贴板，请按 Ctrl+V 粘贴',
  starting: '应用正在启动……',
  allHidden: '窗口都已隐藏，点击右下角的图标可重新打开。',
  ended: '应用已结束。重新启动后，这里会自动恢复。',
}
const en: typeof zh = {
  ok: 'OK',
  cancel: 'Cancel',
  chooseFiles: 'Choose files',
  folder: 'Path of the folder',
  saveAs: 'Save as',
  minimize: 'Minimise',
  maximize: 'Maximise',
  restore: 'Restore',
  close: 'Close',
  copy: 'This is copied in the application. Click here to copy it to this browser as well',
  pasteByKeys: 'The browser does not let its clipboard be read. Press Ctrl+V to paste',
  starting: 'The application is starting …',
  allHidden: 'All windows are hidden. The icon at the bottom right opens them again.',
  ended: 'The application has ended. After its next start it appears here again.',
}

/**
 * `zh-CN` and `zh-TW` both get Chinese, any other language English.
 */
export const texts = navigator.language.startsWith('zh') ? zh : en
