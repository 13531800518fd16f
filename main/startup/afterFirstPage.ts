import { logger } from '../log/logger'
import { isEnding } from './quit'

interface Step {
  name: string
  delay: number
  run: () => void | Promise<void>
}

const steps: Step[] = []
let isPageThere = false

/** Leaves for so many milliseconds after the first page has loaded what would only slow it down before. */
export function afterFirstPage(name: string, delay: number, run: Step['run']): void {
  steps.push({ name, delay, run })
  if (isPageThere) beginSteps()
}

/** To be called when the first page has loaded. */
export function beginSteps(): void {
  isPageThere = true
  for (const step of steps.splice(0)) setTimeout(() => void attempt(step), step.delay)
}

async function attempt({ name, run }: Step): Promise<void> {
  if (isEnding()) return
  try {
    await run()
  } catch (error) {
    logger.warn(`${name} 初始化失败:`, error)
  }
}
