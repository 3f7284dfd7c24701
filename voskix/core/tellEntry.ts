import { fieldInUse } from './focus';

/**
 * Sends the "change" of an entry at once, maybe since a key is about to save it. The browser's own would come when the field
 * is left, and the page may be at its next record by then: it is stopped, unless somebody has typed on.
 */
export function tellEntry(field: Element, key?: Pick<Event, 'preventDefault'>): void {
  const place = field.closest('.modal, form') ?? document.body;
  const stop = (event: Event): void => void (event.isTrusted && event.stopImmediatePropagation());
  field.addEventListener('change', stop, true);
  field.addEventListener('input', () => field.removeEventListener('change', stop, true), { once: true });
  field.dispatchEvent(new Event('change', { bubbles: true }));
  // The page may have led on, and the key would press a button there, or send another form.
  if (!place.contains(fieldInUse() ?? null)) key?.preventDefault();
}
