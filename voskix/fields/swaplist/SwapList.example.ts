/*
 * Describes the swap list to the examples as a depot, a van and a site between which parts move.
 * `draw` puts three cards together from the small markup builders, and the entries from `settings`
 * fill the first two lists, leaving the third empty.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { SWAPLIST_DEFAULTS } from './SwapList';

/**
 * The kind ends up in the class that says where the button leads, while the way only picks the
 * arrow. The icon has no text, so the label has to name the button.
 */
const button = (kind: string, way: string, name: string): string =>
  `<button type="button" class="btn-icon btn-moveto-${kind}" aria-label="${name}">${createIcon(`${way}-arrow`)}</button>`;
const card = (kind: string, title: string, buttons: string, search = ''): string => `
  <div class="card ${kind}">
    <div class="card-header"><h2 class="card-title">${title}</h2>${buttons}</div>
    <div class="card-content">${search}<div class="listview"></div></div>
  </div>`;
const SEARCH =
  '<div class="listview-search"><input class="searchfield" aria-label="Search parts" placeholder="Search parts"></div>';

export default example({
  about: 'Lists between which items move: by their buttons, by dragging, or with Alt and an arrow key.',
  control: 'swaplist',
  defaults: SWAPLIST_DEFAULTS,
  events: 'beforeswap swapupdate',
  settings: (data) => {
    const entries = (...texts: string[]) => texts.map((text) => ({ text: data.text(text) }));
    return {
      searchable: true,
      available: [
        { text: data.text('Shaft seal'), selected: true },
        ...entries('Ball valve', 'Fan belt'),
        { text: data.text('Pressure sensor'), disabled: true },
      ],
      selected: entries('Gasket set', 'Fuse 16 A'),
    };
  },
  stays: ['.searchfield-wrapper'],
  // Moves what is selected in the depot, which at the start is the shaft seal.
  open: (swap) => swap.moveElements('.available', '.selected'),
  draw: () => `
    <div class="swaplist">
      ${card('available', 'Depot', button('selected', 'right', 'Load into the van'), SEARCH)}
      ${card('selected', 'Van', button('left', 'left', 'Return to the depot') + button('right', 'right', 'Use on site'))}
      ${card('full-access', 'On site', button('selected', 'left', 'Return to the van'))}
    </div>`,
});
