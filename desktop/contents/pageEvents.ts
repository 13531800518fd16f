import { app } from '../app/app'
import type { EventHandlers } from '../chromium/protocol'
import { shellEvent } from '../shellObject'
import { netError, ABORTED } from './netError'
import type { PageState } from './pageState'
import type { WebContents } from './webContents'
import { WebFrameMain } from './webFrameMain'

/** From Chromium's events to the shell's. The state is always brought up to date before the host hears of it. */
export function translatePageEvents(contents: WebContents, state: PageState): EventHandlers {
  const isMain = (frameId: string | undefined): boolean => frameId === contents.page.targetId
  const emit = (name: string, ...values: unknown[]): void => void contents.emit(name, shellEvent(), ...values)

  return {
    'Page.frameStartedNavigating': ({ frameId, url, navigationType }) => {
      const isSameDocument = /same/i.test(navigationType)
      const isMainFrame = isMain(frameId)
      if (isMainFrame && !isSameDocument) {
        state.status = { code: -1, text: '' }
        state.isTraversing = navigationType.startsWith('history')
      }
      const details = shellEvent({ url, isSameDocument, isMainFrame, frame: null, initiator: null })
      contents.emit('did-start-navigation', details, url, isSameDocument, isMainFrame)
      if (!contents.page.isOpening) return
      // the page began to load before anybody could hear of it
      contents.page.isOpening = false
      state.loading = true
      emit('did-start-loading')
    },
    'Page.frameStartedLoading': ({ frameId }) => {
      if (!isMain(frameId) || state.loading) return
      state.loading = true
      emit('did-start-loading')
    },
    'Page.frameStoppedLoading': async ({ frameId }) => {
      // the blank page with which a view begins never counted as loading
      if (!isMain(frameId) || !state.loading) return
      state.loading = false
      await contents.navigationHistory.refresh()
      emit('did-stop-loading')
    },
    'Network.responseReceived': ({ type, frameId, response }) => {
      if (type === 'Document' && isMain(frameId)) state.status = { code: response.status, text: response.statusText }
    },
    'Page.frameNavigated': async ({ frame }) => {
      if (frame.parentId) return
      Object.assign(state, { crashed: false, title: '', pendingUrl: '' })
      // a failed load shows a document of Chromium's own, under the wanted address
      state.url = frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? '')
      // the first document may be there before its bridge world has told of it
      contents.mainFrame.url ||= state.url
      // an empty one has no bridge world, which would tell of it
      if (state.url === 'about:blank') contents.replaceFrame(new WebFrameMain(contents, state.url))
      await contents.navigationHistory.follow(state.url)
      if (frame.unreachableUrl) return // told by Network.loadingFailed
      const { code, text } = state.status
      emit('did-frame-navigate', state.url, code, text, true, 1, 0)
      emit('did-navigate', state.url, code, text)
    },
    'Runtime.executionContextCreated': ({ context: { origin, auxData } }) => {
      if (auxData?.isDefault && isMain(auxData.frameId as string)) contents.mainFrame.innerOrigin = origin || 'null'
    },
    'Page.navigatedWithinDocument': async ({ frameId, url }) => {
      const isMainFrame = isMain(frameId)
      if (isMainFrame) {
        Object.assign(state, { url, pendingUrl: '' })
        contents.mainFrame.url = url
        await contents.navigationHistory.refresh(url)
      }
      emit('did-navigate-in-page', url, isMainFrame, 1, 0)
    },
    'Page.domContentEventFired': () => emit('dom-ready'),
    'Page.loadEventFired': () => {
      emit('did-frame-finish-load', true, 1, 0)
      emit('did-finish-load')
    },
    'Network.loadingFailed': ({ type, requestId, errorText }) => {
      if (type !== 'Document') return
      const { code, name } = netError(errorText)
      const { url, frameId } = contents.requests.addressOf(requestId) ?? { url: '' }
      const values = [code, name, url, frameId === undefined || isMain(frameId), 1, 0]
      emit('did-fail-provisional-load', ...values)
      if (code !== ABORTED.code) emit('did-fail-load', ...values)
    },
    'Inspector.targetCrashed': () => {
      Object.assign(state, { crashed: true, loading: false, bridgeWorld: 0 })
      const details = { reason: 'crashed', exitCode: 5 }
      emit('render-process-gone', details)
      app.emit('render-process-gone', shellEvent(), contents, details)
    },
    'Runtime.consoleAPICalled': ({ type, args }) => {
      const message = args.map(({ value, description }) => String(value ?? description)).join(' ')
      contents.emit(
        'console-message',
        shellEvent({ level: LEVELS[type] ?? 'info', message, lineNumber: 0, sourceId: '' }),
      )
    },
    // what the browser itself has to say, such as a refused address
    'Log.entryAdded': ({ entry }) => {
      const { level, text: message, lineNumber = 0, url: sourceId = '' } = entry
      contents.emit('console-message', shellEvent({ level: LEVELS[level] ?? 'info', message, lineNumber, sourceId }))
    },
  }
}

const LEVELS: Record<string, string> = { error: 'error', assert: 'error', warning: 'warning', debug: 'debug' }
