/** Windows that float over the desktop get no background of their own: `page.css` follows the mark set here. */
const transparentSurfaces: ReadonlySet<string> = new Set([
  'quickclient',
  'upload-panel',
  'download-panel',
  'history-panel',
  'settings-panel',
  'floating-ball',
  'screenshot',
  'viewimg',
  'update',
  'full-screen',
])

function markSurface(): void {
  const route = location.hash.replace(/^#\/?/, '').split(/[?/]/, 1)[0] ?? ''
  document.documentElement.dataset.windowSurface = transparentSurfaces.has(route) ? 'transparent' : 'opaque'
}

export function startWindowSurface(): void {
  markSurface()
  window.addEventListener('hashchange', markSurface)
}
