/**
 * Sends the "change" of an entry at once. The browser's own would come when the field is left, and the page may be at its
 * next record by then: it is stopped, unless somebody has typed on.
 */
export function tellEntry(field: Element): void {
  field.dispatchEvent(new Event('change', { bubbles: true }));
  const stop = (event: Event): void => void (event.isTrusted && event.stopImmediatePropagation());
  field.addEventListener('change', stop, true);
  field.addEventListener('input', () => field.removeEventListener('change', stop, true), { once: true });
}
