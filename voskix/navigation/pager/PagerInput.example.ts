/*
 * Shows a pager over 1,800 empty rows, 120 pages at the default size of 15, where a typed page
 * number and two arrows replace the numbered buttons.
 */
import { example } from '../../examples/Example';
import { PAGER_DEFAULTS } from './Pager';

export default example({
  about: 'A paging bar into which the number of the page is typed.',
  control: 'pager',
  defaults: PAGER_DEFAULTS,
  settings: (data) => ({
    dataset: Array.from({ length: 1800 }),
    showPageSelectorInput: true,
    showFirstButton: false,
    showLastButton: false,
    pageSelectorInputText: data.text('Page {0} of {1}'),
    smallPageSizeSelector: true,
  }),
  events: 'page pagesizechange',
  draw: () => '<div><p class="host sample-caption">1,800 articles in the warehouse</p></div>',
});
