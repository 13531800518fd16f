/**
 * Runs before each file of page tests, and before its modules are loaded. The files of one worker follow each other in one
 * browser page: each would find what the one before has stored, also what that wrote as it went.
 */
localStorage.clear()
sessionStorage.clear()
for (const { name = '' } of await cookieStore.getAll()) await cookieStore.delete(name)
// whoever opens one later waits for this
for (const { name = '' } of await indexedDB.databases()) indexedDB.deleteDatabase(name)

export {}
