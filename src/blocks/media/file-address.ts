import { onUnmounted, ref, type Ref } from 'vue'

/**
 * Leads to a file of the phone, as long as the component stands that shows it. With a delay nothing is read for a row
 * that only flies past.
 */
export function useFileAddress(
  read: () => Promise<Blob | undefined>,
  { otherwise = '', delay = 0 } = {},
): Ref<string> {
  const address = ref('')
  let isGone = false
  const timer = setTimeout(load, delay)
  onUnmounted(() => {
    isGone = true
    clearTimeout(timer)
    URL.revokeObjectURL(address.value)
  })

  async function load() {
    const file = await read()
    if (!isGone) address.value = file ? URL.createObjectURL(file) : otherwise
  }

  return address
}
