/*
 * Keeps badge texts and the tab bar's visibility in module-wide reactive state, which the
 * functions change for every reader at once.
 */
import { shallowReactive, shallowRef } from 'vue'

// Tabs count from 0, from the left.

export const badges = shallowReactive<Record<number, string>>({})
export const tabBarShown = shallowRef(true)

export function setBadge(tab: number, text: string) {
  badges[tab] = text
}

export function removeBadge(tab: number) {
  delete badges[tab]
}

export function showTabBar() {
  tabBarShown.value = true
}

export function hideTabBar() {
  tabBarShown.value = false
}
