import { flattenSearchSources, type Fields, firstText, listOfFields } from '../../conversation'
import { isWebAddress } from '../../shell/openLink'

/** A page that a search found. */
export interface FoundSource {
  /** The number that the answer cites it by. */
  index: string
  name: string
  /** Empty when it isn't one of the web. */
  address: string
}

export function asSource(source: Fields): FoundSource {
  // some put the name of the site into `source`
  const address = [source.source, source.url].map((value) => firstText(value)).find(isWebAddress) ?? ''
  return {
    index: firstText(source.index, source.id),
    name: firstText(source.docid, source.title) || address,
    address,
  }
}

/** @param traceSource JSON of what the searches for an answer found; anything else holds nothing */
export const readSources = (traceSource: unknown): FoundSource[] =>
  listOfFields(flattenSearchSources(firstText(traceSource)))
    .map(asSource)
    .filter(({ name }) => name !== '')

/** The source of a mark. "3.1" is a passage of source 3. */
export const findSource = (sources: readonly FoundSource[], mark: string): FoundSource | undefined =>
  sources.find(({ index }) => index === mark || (index !== '' && index === mark.split('.')[0]))
