/**
 * Sorts a copy and takes the upper middle: [5, 1, 9, 3] gives 5, an empty list undefined.
 */
export const middle = (list) => list.toSorted((one, other) => one - other)[Math.floor(list.length / 2)]
