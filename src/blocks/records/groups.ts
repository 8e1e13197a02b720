import { toRaw } from 'vue'

/** The groups of photos that the user has changed, by their record or row: such links join those of a newer record. */
const groups = new WeakMap<object, Set<string>>()

export const isGroup = (row: object, name: string): boolean => !!groups.get(toRaw(row))?.has(name)

export const noteGroup = (row: object, name: string) =>
  groups.set(toRaw(row), new Set(groups.get(toRaw(row))).add(name))

export const takeGroups = (row: object, from: object) =>
  groups.set(toRaw(row), new Set(groups.get(toRaw(from))))
