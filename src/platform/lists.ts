/** The last of a list. The oldest phones have no `at(-1)`. */
export const lastOf = <T>(list: readonly T[]): T | undefined => list[list.length - 1]
