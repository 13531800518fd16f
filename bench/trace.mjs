/** What follows an `await` runs after the task, which doesn't count it. */
const WORK = ['ThreadControllerImpl::RunTask', 'BlinkScheduler_PerformMicrotaskCheckpoint']

/**
 * The processor time of every task of the pages' main threads, in milliseconds.
 * @param mark of `performance.mark`: only the page that has set it counts, without frames that have a process of their own.
 * The trace needs the category "blink.user_timing" for it.
 */
export function tasksOf(trace, mark) {
  const { traceEvents } = JSON.parse(trace)
  const name = ({ pid, tid }) => `${pid}/${tid}`
  const threads = traceEvents.filter((event) =>
    mark ? event.name === mark : event.name === 'thread_name' && event.args.name === 'CrRendererMain',
  )
  const main = new Set(threads.map(name))
  const tasks = traceEvents.filter((event) => WORK.includes(event.name) && main.has(name(event)))
  return tasks.map(({ tdur = 0 }) => tdur / 1000)
}
