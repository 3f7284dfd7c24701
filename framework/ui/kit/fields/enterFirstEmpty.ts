const FIELDS = 'input:enabled, textarea:enabled, [role=combobox]:enabled';

const isEmpty = (field: Element): boolean =>
  'value' in field && field.tagName !== 'BUTTON'
    ? !field.value
    : field.querySelector('.placeholder') !== null;

/**
 * Puts the focus into the first field of a form that has to be filled in, or else into its first empty one, as soon as there is
 * one: the rows of a list come later. Gives the function that ends the waiting.
 */
export function enterFirstEmpty(form: Element): () => void {
  const observer = new MutationObserver(enter);
  function enter(): void {
    const fields = [...form.querySelectorAll<HTMLElement>(FIELDS)].filter(isEmpty);
    if (!fields.length) return;
    observer.disconnect();
    (fields.find((field) => field.matches('[aria-required=true]')) ?? fields[0])?.focus();
  }
  observer.observe(form, { subtree: true, childList: true });
  enter();
  return () => observer.disconnect();
}
