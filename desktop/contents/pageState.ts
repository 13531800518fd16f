/** What the host may ask about a page at any time, kept up to date by the page's events. */
export interface PageState {
  url: string
  /** Where the host is moving the page. It counts as the page's address already, though the old document stays until then. */
  pendingUrl: string
  title: string
  loading: boolean
  /** The page goes back or forward in its history. */
  isTraversing: boolean
  crashed: boolean
  /** The answer to the last navigation. */
  status: { code: number; text: string }
  /** Chromium's number for the bridge world of the current document; 0 when there is none. */
  bridgeWorld: number
  pointer: { cursor: string; dragsWindow: boolean }
  /** Of the last press in the viewer, 2 for the second of a double click: the page itself learns it too late. */
  clickCount: number
}

export const newPageState = (): PageState => ({
  url: '',
  pendingUrl: '',
  title: '',
  loading: false,
  isTraversing: false,
  crashed: false,
  status: { code: -1, text: '' },
  bridgeWorld: 0,
  pointer: { cursor: 'default', dragsWindow: false },
  clickCount: 1,
})
