import { TaskRuntime } from './runtime/TaskRuntime'

/** A page has one open task conversation. */
export const taskRuntime = new TaskRuntime()
