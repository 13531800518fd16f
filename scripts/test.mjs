// npm test: everything that must hold, from a fresh checkout. Ends with "N passed, N failed".
import { spawn } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join, sep } from 'node:path'
import { build, dist, installChromium, installFonts, installPackages, root, runCommand } from './prepare.mjs'
import { countRuns, failedFiles, withSecondTry } from './testReport.mjs'

const cores = availableParallelism()
// tests/buildService.ts needn't do it again
process.env.SERVICE_IS_BUILT = 'yes'
const report = join(dist, 'tests.json')
process.env.TEST_REPORT = report

/** Runs a package's program and answers whether it succeeded. */
function check(name, program, args = []) {
  return new Promise((resolve) => {
    const began = Date.now()
    const script = join(root, 'node_modules', program)
    const child = spawn(process.execPath, [script, ...args], { cwd: root, stdio: 'inherit' })
    child.on('exit', (code) => {
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${((Date.now() - began) / 1000).toFixed(1)} s)`)
      resolve(code === 0)
    })
  })
}

/** More broken files than these aren't bad luck with a busy machine. */
const MOST_REPEATED = 6

const LIGHT_FOLDERS = ['renderer', 'rtc', 'shared']

/** Such a file leaves nothing behind for the next one: its worker runs many, 3 times as fast. */
const isLight = (file) =>
  LIGHT_FOLDERS.includes(file.split(sep)[0]) &&
  !/vi\.(mock|stubGlobal)|Object\.assign\((window|globalThis)/.test(readFileSync(join(root, file), 'utf8'))

async function runRules(filter) {
  if (filter.length > 0) return [await runOnce('rules', filter, cores)]
  const folders = readdirSync(root).filter((name) => !/^(node_modules|dist.*|\..*)$/.test(name))
  const files = folders
    .filter((name) => statSync(join(root, name)).isDirectory())
    .flatMap((name) => readdirSync(join(root, name), { recursive: true }).map((file) => join(name, file)))
    .filter((file) => /\.test\.(ts|mjs)$/.test(file))
  const light = await runOnce('rules', files.filter(isLight), cores, ['--no-isolate'])
  const alone = await runOnce(
    'rules',
    files.filter((file) => !isLight(file)),
    cores,
  )
  return [light, alone]
}

/** Pages or journeys; `repeated` are the files that needed a second try. */
async function runWithSecondTry(kind, filter) {
  // an application is many processes, a page hardly more than one
  const workers = kind === 'journeys' ? Math.ceil(cores / 2) : Math.max(1, cores - 1)
  const first = await runOnce(kind, filter, workers)
  const repeated = failedFiles(first)
  if (repeated.length === 0 || repeated.length > MOST_REPEATED) return first
  // a machine that is busy with something else makes them wait too long; a fault shows alone as well
  console.log(`Once more, one by one: ${repeated.join(', ')}`)
  // pages heed this switch, but no number of workers
  const again = await runOnce(kind, repeated, 1, ['--no-file-parallelism'])
  return { ...withSecondTry(first, again), repeated }
}

async function runOnce(kind, filter, workers, more = []) {
  rmSync(report, { force: true })
  const reporters = ['--reporter=default', '--reporter=./scripts/testReport.mjs']
  const options = [`--project=${kind}*`, '--passWithNoTests', `--maxWorkers=${workers}`, ...reporters, ...more]
  const hasPassed = await check(kind, 'vitest/vitest.mjs', ['run', ...options, ...filter])
  const run = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : { files: {}, errors: 0 }
  // a runner that failed and doesn't say why
  return hasPassed || countRuns([run]).failed > 0 ? run : { ...run, errors: 1 }
}

function tellResult(checks, runs) {
  const counts = countRuns(runs)
  const passed = counts.passed + checks.filter(Boolean).length
  const failed = counts.failed + checks.filter((hasPassed) => !hasPassed).length
  const broken = runs.flatMap(failedFiles)
  const unsteady = runs.flatMap(({ repeated = [] }) => repeated).filter((file) => !broken.includes(file))
  console.log()
  if (runs.some(({ errors }) => errors > 0)) console.log('✗ errors outside any test: they stand in their run above')
  if (broken.length > 0) console.log(`✗ failed: ${broken.join(', ')}`)
  if (unsteady.length > 0) console.log(`! unsteady, failed once and passed alone: ${unsteady.join(', ')}`)
  console.log(`${passed} passed, ${failed} failed`)
  return failed === 0
}

await runCommand(async () => {
  installPackages()
  installFonts()
  process.env.CHROMIUM = installChromium()
  const checks = Promise.all([
    check('types', 'typescript/bin/tsc', ['--noEmit']),
    check('lint', 'oxlint/bin/oxlint', ['--type-aware', '--deny-warnings']),
    check('format', 'oxfmt/bin/oxfmt', ['--check']),
  ])
  try {
    build()
  } finally {
    // they may tell why it failed
    await checks
  }
  const results = await checks
  const filter = process.argv.slice(2)
  // One kind after the other: pages and applications side by side would wait for each other until they time out.
  const runs = await runRules(filter)
  for (const kind of ['pages', 'journeys']) runs.push(await runWithSecondTry(kind, filter))
  process.exit(tellResult(results, runs) ? 0 : 1)
})
