import { contextBridge, ipcRenderer } from 'electron'

contextBridge.exposeInMainWorld('pageChannel', {
  send: (name: string, ...values: unknown[]) => ipcRenderer.send(name, ...values),
  invoke: (name: string, ...values: unknown[]) => ipcRenderer.invoke(name, ...values),
})
