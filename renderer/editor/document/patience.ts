/** So long whoever uses the editor waits for the service, in milliseconds. A save itself may take minutes. */
const PATIENCE = 5_000

/** Null: it goes on, but nobody waits for it any longer. */
export const inTime = <Result>(work: Promise<Result>): Promise<Result | null> =>
  Promise.race([work, new Promise<null>((end) => setTimeout(end, PATIENCE, null))])
