/*
 * Checks that `takeSwitches` changes both arguments in place: known switches leave the command
 * line, and variables without a switch keep their value.
 */
import { expect, test } from 'vitest'
import { takeSwitches } from './switches.cjs'

test('switches become variables, and the others go on to the application', () => {
  // Values containing "=" must survive the splitting, whether moved or left.
  const commandLine = ['node', 'start', '--user-data-dir=a=b', '--service=http://a.test/?b=c', '--stand-in', '--x']
  const environment = { CHROMIUM: '/known' }
  takeSwitches(commandLine, environment)
  expect(commandLine).toEqual(['node', 'start', '--user-data-dir=a=b', '--x'])
  expect(environment).toEqual({
    CHROMIUM: '/known',
    DESKTOP_SHELL: 'stand-in',
    ONDREL_SERVICE: 'http://a.test/?b=c',
  })
})
