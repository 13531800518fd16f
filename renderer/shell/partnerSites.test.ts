import { expect, test } from 'vitest'
import { configuration } from './configuration'
import { withoutIdentity } from './partnerSites'

const { resume } = configuration.partners

test.each([
  [`${resume}?uid=1&sid=secret&active=2`, `${resume}?active=2`],
  ['https://site.test/?sid=topic', 'https://site.test/?sid=topic'],
])('%s is told as %s', (address, told) => expect(withoutIdentity(address)).toBe(told))
