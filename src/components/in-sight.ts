import { onMounted, onUnmounted, ref, type Ref } from 'vue'

/** Whether an element is on the screen, or about to be scrolled there. */
export function useInSight(element: Ref<Element | null>): Ref<boolean> {
  const inSight = ref(false)
  const near = { rootMargin: '400px', scrollMargin: '400px' }
  const observer = new IntersectionObserver((changes) => {
    inSight.value = changes.at(-1)!.isIntersecting
  }, near)
  onMounted(() => element.value && observer.observe(element.value))
  onUnmounted(() => observer.disconnect())
  return inSight
}
