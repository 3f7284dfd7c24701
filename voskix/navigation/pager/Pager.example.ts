/*
 * Describes the pager for the examples, with 290 empty rows opened at page 3 and the choices and
 * events to offer.
 */
import { controlOf } from '../../core/Control';
import { example } from '../../examples/Example';
import { PAGER_DEFAULTS } from './Pager';

export default example({
  about: 'The bar that moves through the pages of a list.',
  control: 'pager',
  defaults: PAGER_DEFAULTS,
  choices: { type: ['list', 'standalone'], position: ['bottom', 'top'] },
  settings: { dataset: Array.from({ length: 290 }), activePage: 3 },
  events: 'firstpage previouspage nextpage lastpage page pagesizechange',
  // The menu belongs to the page size button; without one, nothing opens.
  open: (pager) => controlOf(pager.pageSizeSelectorButton, 'popupmenu')?.open(),
  draw: () => '<div><p class="host sample-caption">290 spare parts in your van</p></div>',
});
