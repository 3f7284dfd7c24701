// Whether somebody has entered something in the fields of a part of the page, or is about to.
import { fieldInUse } from './focus';

function isChanged(field: Element): boolean {
  if (field instanceof HTMLSelectElement) {
    const options = [...field.options];
    const isPreset = options.some(({ defaultSelected }) => defaultSelected) || field.multiple;
    return options.some(
      ({ selected, defaultSelected }, at) => selected !== (isPreset ? defaultSelected : !at),
    );
  }
  if (field instanceof HTMLTextAreaElement) return field.value !== field.defaultValue;
  if (!(field instanceof HTMLInputElement)) return false;
  return field.checked !== field.defaultChecked || field.value !== field.defaultValue;
}

/** `except` selects fields that the page fills itself. */
export const isEnteredIn = (part: Element, except = ':not(*)'): boolean =>
  part.contains(fieldInUse() ?? null) ||
  [...part.querySelectorAll('input, textarea, select')].some(
    (field) => !field.matches(except) && isChanged(field),
  );
