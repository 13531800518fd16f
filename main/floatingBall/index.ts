/*
 * Ties the floating ball to its stored switch and answers the requests of its page. The stored
 * value is the one source of truth: toggling only writes it, and the watcher then shows or hides
 * the ball. Dragging, moving and snapping are passed on to the one FloatingBallWindow made here.
 * The returned functions undo the installation.
 */
import { screen } from 'electron'
import type { Feature } from '../mainWindow/Feature'
import { answer, programRoute, type SenderRule } from '../messages'
import { isMissing } from '../platform'
import { quickTools } from '../quickTools/quickTools'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { unionOf } from './ballRules'
import { FloatingBallWindow } from './FloatingBallWindow'

/** "true" or "false". Whoever changes it switches the ball. */
const SWITCH = 'floatingBall'

export const installFloatingBall: Feature = () => {
  if (isMissing('floatingBall')) return []
  const ball = new FloatingBallWindow()
  quickTools.floatingBall = { toggleFloatingBall: (on) => mainStore.set(SWITCH, String(on)) }
  // Reads the store afresh at each call, so a change made before the watcher exists still counts
  // at the first call.
  const follow = (): void => (mainStore.get(SWITCH) === 'true' ? ball.show() : ball.hide())
  let unwatch: (() => void) | undefined
  afterFirstPage('floatingBall', 2000, () => {
    // Only a switch that was never set becomes "true"; a stored "false" stays. This comes before
    // watching, so that the default doesn't run follow a second time.
    if (mainStore.get(SWITCH) === undefined) mainStore.set(SWITCH, 'true')
    follow()
    unwatch = mainStore.watch(SWITCH, follow)
  })

  const isOnRoute = programRoute('floating-ball')
  // The route alone isn't enough: the sender must also be the ball's present page, which is looked
  // up at each request.
  const fromBall: SenderRule = (request) => isOnRoute(request) && request.sender === ball.getPage()
  return [
    () => unwatch?.(),
    () => ball.dispose(),
    answer('floating-ball:drag-start', fromBall, (_request, x, y) => {
      ball.startDrag({ x, y })
      return 'drag-started' as const
    }),
    answer('floating-ball:drag-move', fromBall, () => ball.moveDrag()),
    answer('floating-ball:drag-end', fromBall, async () => {
      // The page hears of the end only once endDrag has finished.
      await ball.endDrag()
      return 'drag-ended' as const
    }),
    answer('floating-ball:reset-mouse', fromBall, () => {
      ball.repeatPlace()
      return 'mouse-state-reset' as const
    }),
    answer('floating-ball:ignore-mouse', fromBall, (_request, ignored) => {
      ball.ignoreMouse(ignored)
      return 'mouse-events-set' as const
    }),
    // it never takes the keyboard from the program that the user works in
    answer('floating-ball:focusable', fromBall, () => 'focusable-set' as const),
    answer('floating-ball:near-top', fromBall, () => ball.getNearTop()),
    answer('floating-ball:move', fromBall, (_request, x, y) => {
      ball.moveTo({ x, y })
      return 'position-updated' as const
    }),
    answer('floating-ball:screen-bounds', fromBall, () => unionOf(screen.getAllDisplays())),
    answer('floating-ball:display-info', fromBall, () => ball.getDisplayInfo()),
    answer('floating-ball:position', fromBall, () => ball.getPosition()),
    answer('floating-ball:snap', fromBall, (_request, direction) => ball.snap(direction)),
    answer('floating-ball:mouse-inside', fromBall, () => ball.isMouseInside()),
  ]
}
