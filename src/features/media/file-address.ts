import { onUnmounted, ref, type Ref } from 'vue'

/** Leads to a file that is being read, as long as the component stands that shows it. */
export function useFileAddress(reading: Promise<Blob | undefined>, otherwise = ''): Ref<string> {
  const address = ref('')
  let isGone = false
  void reading.then((file) => {
    if (!isGone) address.value = file ? URL.createObjectURL(file) : otherwise
  })
  onUnmounted(() => {
    isGone = true
    URL.revokeObjectURL(address.value)
  })
  return address
}
