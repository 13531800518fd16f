import { TaskRuntime } from './runtime/TaskRuntime'

/** A page has one open task conversation. */
export const taskRuntime = new TaskRuntime()

/** Ends what the current task conversation keeps running here, so that another one can begin. */
export const resetTaskAssistantRuntime = (): void => taskRuntime.reset()
