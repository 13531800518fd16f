/*
 * Checks which sites each environment gets; in a packaged run the environment doesn't count, so
 * "pre" gives "prod" there.
 */
import { expect, test } from 'vitest'
import { chooseConfiguration } from './configuration'

test.each([
  [undefined, false, 'dev'],
  ['test', false, 'dev'],
  ['pre', false, 'demo'],
  ['production', false, 'prod'],
  ['pre', true, 'prod'],
])('the environment %s (packaged: %s) has the sites of "%s"', (ONDREL_ENVIRONMENT, isPackaged, expected) =>
  expect(chooseConfiguration({ ONDREL_ENVIRONMENT }, isPackaged).pages.sites.ENV).toBe(expected),
)
