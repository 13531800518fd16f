/**
 * What a run of tests has shown: `{ files: { [path]: { passed, failed } }, errors }`, where `errors` are those outside any
 * test. The class is the reporter that writes this to the file named by TEST_REPORT; the functions count it.
 */
import { writeFileSync } from 'node:fs'

function countFile(module) {
  const count = (state) => [...module.children.allTests(state)].length
  // one that didn't load, or whose hook failed, has no failed test
  return { passed: count('passed'), failed: Math.max(count('failed'), module.state() === 'failed' ? 1 : 0) }
}

export default class TestReport {
  onTestRunEnd(modules, errors) {
    const files = Object.fromEntries(modules.map((module) => [module.relativeModuleId, countFile(module)]))
    writeFileSync(process.env.TEST_REPORT, JSON.stringify({ files, errors: errors.length }))
  }
}

export const failedFiles = ({ files }) => Object.keys(files).filter((file) => files[file].failed > 0)

/** A second try speaks for its own files alone: it takes back no error of the first run. */
export function withSecondTry(first, again) {
  const hasRun = ([, { passed, failed }]) => passed + failed > 0
  return {
    files: { ...first.files, ...Object.fromEntries(Object.entries(again.files).filter(hasRun)) },
    errors: Math.max(first.errors, again.errors),
  }
}

export function countRuns(runs) {
  const sum = (numbers) => numbers.reduce((total, number) => total + number, 0)
  const files = runs.flatMap((run) => Object.values(run.files))
  return {
    passed: sum(files.map(({ passed }) => passed)),
    failed: sum(files.map(({ failed }) => failed)) + sum(runs.map(({ errors }) => errors)),
  }
}
