/**
 * Many services write null where they have nothing. All JSON from a service is read here, so that the rest of the program
 * sees no null: such a field is absent, and such an entry is not in its list.
 */
/** Like `JSON.parse`, and throws like it. */
export declare function parseWithoutNulls(text: string): unknown
/** A record or list of an answer with its nulls, for sending it back unchanged. Anything else is returned as it is. */
export declare const asItCame: <T>(value: T) => T
/** A list of an answer whose positions have a meaning: undefined stands where a null was. */
export declare const withGaps: <T>(list?: readonly T[]) => (T | undefined)[]
