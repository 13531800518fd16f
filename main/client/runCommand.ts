import { exec } from 'node:child_process'
import { promisify } from 'node:util'

const run = promisify(exec)

export type RunCommand = (command: string) => Promise<string>

/** What the command prints. It fails when the command ends badly or complains. */
export const runCommand: RunCommand = async (command) => {
  const { stdout, stderr } = await run(command, { windowsHide: true })
  if (stderr) throw new Error(stderr.trim())
  return stdout
}
