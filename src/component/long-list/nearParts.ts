import { onBeforeUnmount, onMounted, shallowReactive, type ShallowRef } from 'vue'

interface Part {
  near: boolean
  drawn: boolean
  /** Keeps its place while it isn't drawn. */
  height: number
}

/**
 * Which parts of a list are drawn: those near the screen and the ones that were there last, since all of a thousand
 * cards would cost a phone long pauses.
 */
export function nearParts({ height = 500, kept = 40, atOnce = 10 } = {}) {
  const parts = new WeakMap<Element, Part>()
  const drawn = new Set<Part>()
  let observer: IntersectionObserver | undefined
  let added = 0

  function draw(part: Part) {
    part.drawn = true
    drawn.delete(part)
    drawn.add(part)
    const oldest = drawn.size > kept && [...drawn].find(({ near }) => !near)
    if (!oldest) return
    drawn.delete(oldest)
    oldest.drawn = false
  }

  function seen(entries: IntersectionObserverEntry[]) {
    for (const { target, isIntersecting, boundingClientRect } of entries) {
      const part = parts.get(target)!
      // a covered page has no size
      if (part.drawn && boundingClientRect.height) part.height = boundingClientRect.height
      part.near = isIntersecting
      if (isIntersecting) draw(part)
    }
  }

  /** For the setup of a part. A page of rows is drawn at once, of more at a time only the first. */
  return function join(root: Readonly<ShallowRef<Element | null>>): Readonly<Part> {
    const part = shallowReactive({ near: false, drawn: false, height })
    if (added++ < atOnce) draw(part)
    onMounted(() => {
      added = 0
      parts.set(root.value!, part)
      const scroller = root.value!.closest('.page-scroll')
      observer ??= new IntersectionObserver(seen, { root: scroller, rootMargin: '1500px 0px' })
      observer.observe(root.value!)
    })
    onBeforeUnmount(() => {
      drawn.delete(part)
      observer?.unobserve(root.value!)
    })
    return part
  }
}
