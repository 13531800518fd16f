/*
 * Lists what the tools of an answer produced, completes each entry from its match in artifacts,
 * and drops repeats.
 */
import { type Fields, firstText, listOfFields } from '../values'

const idNames = ['fileId', 'file_id', 'storageKey', 'storage_key', 'sandboxPath', 'sandbox_path']
const keyNames = [...idNames, 'downloadUrl', 'download_url', 'previewUrl', 'preview_url', 'url']

/**
 * Compares like-named fields only: a fileId doesn't match an equal file_id.
 */
const sharesId = (one: Fields, other: Fields): boolean =>
  idNames.some((name) => firstText(one[name]) !== '' && firstText(one[name]) === firstText(other[name]))

/** The files that a finished answer produced, each once. */
export function collectDoneArtifacts(donePayload: Fields | null): Fields[] {
  const artifacts = listOfFields(donePayload?.artifacts)
  const taken = new Set<string>()
  return listOfFields(donePayload?.toolArtifacts)
    .map((produced) => ({ ...artifacts.find((artifact) => sharesId(artifact, produced)), ...produced }))
    .filter((artifact: Fields) => {
      // Ids come before addresses, so an address counts only where no id is known.
      const key = firstText(...keyNames.map((name) => artifact[name]))
      // Entries without any key can't be told apart, so all of them stay.
      const isNew = !key || !taken.has(key)
      taken.add(key)
      return isNew
    })
}
