/** For a field's event: what is typed next takes the place of all that it holds. */
export const selectText = ({ target }: Event) => target instanceof HTMLInputElement && target.select()

/**
 * To be bound to a field, or around it: its text is selected as it gets the focus, and on Enter, so that the next label
 * takes its place, too. A later tap sets the caret. Fields that tell a scanner from hands have an
 * `onKeydown` of their own in its place, and select their text once they have taken it.
 */
export function selectedOnEntry() {
  /** The tap that is under way leads into the field, and would set the caret, too. */
  let isEntering = false
  return {
    onPointerdown: ({ target }: Event) => void (isEntering = target !== document.activeElement),
    onFocusin: selectText,
    onClick: (event: Event) => isEntering && selectText(event),
    // with 229 Enter only takes over what a Chinese keyboard has proposed
    onKeydown: (event: KeyboardEvent) => event.key === 'Enter' && event.keyCode !== 229 && selectText(event),
  }
}
