/**
 * Locks or unlocks an input that has no read-only state itself: it is disabled instead. The attribute's value tells
 * this from what the page has disabled, which stays so.
 */
export function lockReadonly(input: JQuery, isReadonly: boolean): void {
  if (!isReadonly) input.filter('[disabled="readonly"]').prop('disabled', false);
  else if (!input.prop('disabled')) input[0]?.setAttribute('disabled', 'readonly');
}
