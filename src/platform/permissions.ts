/** Asks the phone to keep what the app stores, also when space runs short. */
export async function keepStorage(): Promise<void> {
  if (navigator.storage?.persist && !(await navigator.storage.persisted())) await navigator.storage.persist()
}
