import { createStore, type UseStore } from 'idb-keyval'

/** A store that has not answered for so long counts as failed, so that nobody waits without a word; in milliseconds. */
const patience = 30_000

/**
 * A store for `idb-keyval` whose writes stand on the disk before they count as done: a phone whose battery dies a
 * moment later still has them.
 */
export function lastingStore(name: string): UseStore {
  const open = createStore(name, name)
  return (mode, use) =>
    new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error(`the store "${name}" does not answer`)), patience)
      open('readonly', ({ transaction }) =>
        use(transaction.db.transaction(name, mode, { durability: 'strict' }).objectStore(name)),
      )
        .then(resolve, reject)
        .finally(() => clearTimeout(timer))
    })
}
