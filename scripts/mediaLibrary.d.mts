/** Answers the folder. */
export function buildMediaLibrary(folder?: string): Promise<string>
