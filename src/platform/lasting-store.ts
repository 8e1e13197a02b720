import { createStore, type UseStore } from 'idb-keyval'

/**
 * A store for `idb-keyval` whose writes stand on the disk before they count as done: a phone whose battery dies a
 * moment later still has them.
 */
export function lastingStore(name: string): UseStore {
  const open = createStore(name, name)
  return (mode, use) =>
    open('readonly', ({ transaction }) =>
      use(transaction.db.transaction(name, mode, { durability: 'strict' }).objectStore(name)),
    )
}
