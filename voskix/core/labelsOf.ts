import $ from 'jquery';

/**
 * The labels of an element to which browsers lead none: those with its id, or else the one directly before it, unless that
 * belongs to another field.
 */
export function labelsOf(element: JQuery): JQuery {
  const id = element.attr('id');
  // The neighbours count too, since the element may not be in the page yet.
  const named = $('label')
    .add(element.siblings('label'))
    .filter((_index, label) => Boolean(id) && label.getAttribute('for') === id);
  return named.length ? named : element.prev('label:not([for])').not(':has(input, select, textarea)');
}

/** Whether a click on a label is meant for its field. A button, link or box in the label keeps the focus, as in any label. */
export const isForField = ({ target }: { readonly target: Element }): boolean =>
  !target.closest('a, button, input');
