import $ from 'jquery';

/** The labels that name an element by its id. Neither may be in the page yet. */
export function labelsById(element: JQuery): JQuery {
  const id = element.attr('id');
  const own = `label[for="${$.escapeSelector(id ?? '')}"]`;
  return id ? $(own).add(own, element[0]?.getRootNode() as Element) : $();
}

/**
 * The labels of an element to which browsers lead none: those with its id, or else the one directly before it, unless that
 * belongs to another field.
 */
export function labelsOf(element: JQuery): JQuery {
  const named = labelsById(element);
  return named.length ? named : element.prev('label:not([for])').not(':has(input, select, textarea)');
}

/** Whether a click on a label is meant for its field. A button, link or box in the label keeps the focus, as in any label. */
export const isForField = ({ target }: { readonly target: Element }): boolean =>
  !target.closest('a, button, input');
