/*
 * Describes a sample outline with two levels of headers, some with an icon, and the settings and
 * events to show with it. The browser test of the accordion draws the same markup and relies on
 * the order and first words of the headers.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { ACCORDION_DEFAULTS, expanderDisplayModes } from './Accordion';

const header = (text: string, icon = '', classes = ''): string =>
  `<div class="accordion-header ${classes}">${icon && createIcon(icon)}<a href="#"><span>${text}</span></a></div>`;
const pane = (inner: string): string => `<div class="accordion-pane">${inner}</div>`;
const content = (text: string): string => pane(`<div class="accordion-content">${text}</div>`);

export default example({
  about: 'An outline whose headers open and close.',
  control: 'accordion',
  defaults: ACCORDION_DEFAULTS,
  choices: { expanderDisplay: expanderDisplayModes },
  events: 'selected followlink expand afterexpand collapse aftercollapse',
  stays: ['.is-expanded'],
  // Headers count in document order, nested ones included, so 2 is the cooling unit, and opening
  // it opens Equipment above it.
  open: (accordion) => accordion.expand(accordion.headers.eq(2)),
  // The pump and the control cabinet have no pane, so they cannot open; the cabinet is disabled as
  // well.
  draw: () => `
    <div class="accordion">
      ${header('Site', 'map-pin')}${content('Harbour Road 12, gate B. Ask for the key at the reception.')}
      ${header('Equipment', 'equipment')}
      ${pane(`
        ${header('Cooling unit KX-400')}${content('Installed in March 2021. Last serviced 14 months ago.')}
        ${header('Circulation pump P-12')}
        ${header('Control cabinet', '', 'is-disabled')}`)}
      ${header('Notes from the last visit, with all that the customer has asked for', 'notes')}
      ${content('The filter housing is cracked. Bring a new one.')}
    </div>`,
});
