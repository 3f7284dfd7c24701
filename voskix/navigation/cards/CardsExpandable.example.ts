/*
 * Shows one card whose header opens and closes its pane. The button with the id that detailRefId
 * names opens the detail view, and the icon buttons are built once, when the module loads.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { CARDS_DEFAULTS } from './Cards';

/**
 * Four icons are one more than a wide card keeps, so Edit goes into the menu.
 */
const buttons = Object.entries({ phone: 'Call', mail: 'Write', 'map-pin': 'Route', edit: 'Edit' }).map(
  ([icon, name]) =>
    `<button type="button" class="btn-icon">${createIcon(icon)}<span class="audible">${name}</span></button>`,
);

export default example({
  about: 'A card that opens under its header, has a detail view, and folds its buttons into a menu.',
  control: 'cards',
  defaults: CARDS_DEFAULTS,
  settings: { expandableHeader: true, detailRefId: 'last-visit' },
  events: 'beforeexpand expand afterexpand beforecollapse collapse aftercollapse',
  open: (_card, host) => host.find('.btn-actions')[0]?.click(),
  // The card must be a direct child of the list item, or resizeButtonset leaves its buttons alone.
  draw: () => `
    <ul><li>
      <div class="card is-expanded host">
        <div class="card-header"><h2 class="card-title">Harbour plant</h2></div>
        <div class="card-pane"><div class="card-content">
          <p>Quay 4, gate 2. Ask for Mrs Lindqvist.</p>
          <button type="button" class="btn-tertiary" id="last-visit">Last visit</button>
          <div class="card-buttonset">${buttons.join('')}</div>
          <p class="card-detail">4 March: the shaft seal of pump 2 was replaced.</p>
        </div></div>
      </div>
    </li></ul>`,
});
