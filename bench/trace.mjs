/** The processor time of every task of the pages' main threads, in milliseconds. */
export function tasksOf(trace) {
  const { traceEvents } = JSON.parse(trace)
  const name = ({ pid, tid }) => `${pid}/${tid}`
  const threads = traceEvents.filter((event) => event.name === 'thread_name' && event.args.name === 'CrRendererMain')
  const main = new Set(threads.map(name))
  const tasks = traceEvents.filter((event) => event.name === 'ThreadControllerImpl::RunTask' && main.has(name(event)))
  return tasks.map(({ tdur = 0 }) => tdur / 1000)
}
