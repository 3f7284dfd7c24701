import { topLayer } from '../popups/topLayer';

/**
 * Puts the caret into the first field that is marked as wrong. What is typed there takes the place of what was. False: there
 * is none.
 */
export function returnToRefused(): boolean {
  const field = topLayer().querySelector<HTMLElement>('[aria-invalid=true]');
  field?.focus();
  if (field instanceof HTMLInputElement) field.select();
  return field !== null;
}
