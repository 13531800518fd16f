import { app, BrowserWindow, WebContentsView } from 'electron'
import { bridgeScript, pageProgramFile, rendererUrlArguments } from './pages'

void app.whenReady().then(async () => {
  const window = new BrowserWindow({
    width: 1280,
    height: 800,
    frame: false,
    webPreferences: { preload: bridgeScript('index'), sandbox: false, additionalArguments: rendererUrlArguments() },
  })
  void window.loadFile(pageProgramFile)
  const desk = new WebContentsView({
    webPreferences: { preload: bridgeScript('tab'), additionalArguments: rendererUrlArguments() },
  })
  window.contentView.addChildView(desk)
  desk.setBounds({ x: 0, y: 64, width: 1280, height: 736 })
  await desk.webContents.loadFile(pageProgramFile, { hash: '/desk' })
})
