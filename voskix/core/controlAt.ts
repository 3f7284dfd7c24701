import $ from 'jquery';

/** What is operated inside a row or card, and takes the presses and keys that it gets. */
export const CONTROLS =
  'button, input, select, textarea, summary, label[for], label:has(input, select, textarea), [contenteditable], [tabindex]:not(a, [tabindex="-1"]), ' +
  '.spinbox-control, .slider-wrapper, .colorpicker-container :is(.swatch, .trigger), [type="file"] ~ :is(.trigger, .trigger-close)';

/** The control of a row or card that an event came from. */
export const controlAt = (row: HTMLElement, target: Element): JQuery => $(target).closest(CONTROLS, row);
