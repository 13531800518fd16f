/** Something that the user can mend. Its message says how; the application then ends without a stack trace. */
export class Obstacle extends Error {}

export function reportAndExit(error: unknown): never {
  console.error(error instanceof Obstacle ? error.message : error)
  process.exit(1)
}
