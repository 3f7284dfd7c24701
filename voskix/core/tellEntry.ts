import { fieldInUse, keepingFocus } from './focus';

/**
 * Sends the "change" of an entry at once, maybe since a key is about to save it. The browser's own would come when the field
 * is left, and the page may be at its next record by then. So the field is left for a moment, in which nobody hears it: the
 * browser then also tells of an entry that is taken back later.
 */
export function tellEntry(field: HTMLElement, key?: Pick<Event, 'preventDefault'>): void {
  const place = field.closest('.modal, form') ?? document.body;
  keepingFocus(() => field.blur());
  field.dispatchEvent(new Event('change', { bubbles: true }));
  // The page may have led on, and the key would press a button there, or send another form.
  if (!place.contains(fieldInUse() ?? null)) key?.preventDefault();
}
