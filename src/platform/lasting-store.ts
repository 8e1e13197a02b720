import { createStore, type UseStore } from 'idb-keyval'

/** A store that has not answered for so long counts as failed, so that nobody waits without a word; in milliseconds. */
const patience = 30_000

/**
 * A store for `idb-keyval` whose writes stand on the disk before they count as done: a phone whose battery dies a
 * moment later still has them.
 *
 * An iPhone may freeze the page at any moment, and a transaction that is open then blocks every later page. So each is
 * committed as soon as its requests are made, and `update`, which makes another one after an answer, can't be used here.
 */
export function lastingStore(database: string, name = database): UseStore {
  const open = createStore(database, name)
  return (mode, use) =>
    new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error(`the store "${name}" does not answer`)), patience)
      open('readonly', ({ transaction: opening }) => {
        opening.commit()
        const transaction = opening.db.transaction(name, mode, { durability: 'strict' })
        const outcome = use(transaction.objectStore(name))
        transaction.commit()
        return outcome
      })
        .then(resolve, reject)
        .finally(() => clearTimeout(timer))
    })
}
