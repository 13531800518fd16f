/** Uploads under way, by the key of their file, so that a removed file can be stopped from any screen. */

/** Files being uploaded or bound. The upload of a file that has left the set is not carried on. */
export const uploadFileCollection = new Set<string>()
/** Pending requests for a signature. */
export const signatureTaskMap = new Map<string, AbortController>()
/** Pending uploads to the object store. */
export const uploadTaskMap = new Map<string, AbortController>()

/** Key of a new upload; `index` is the file's place in its batch. */
export const genId = (index: number): string => `${Date.now()}_${crypto.randomUUID()}_${index}`
