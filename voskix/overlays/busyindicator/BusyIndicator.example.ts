/*
 * Describes an example of the indicator over a block with two filled fields, started through
 * activate().
 */
import { example } from '../../examples/Example';
import { BUSYINDICATOR_DEFAULTS } from './BusyIndicator';

export default example({
  about: 'Shows that a part of the page is loading, and can block it meanwhile.',
  control: 'busyindicator',
  defaults: BUSYINDICATOR_DEFAULTS,
  // 20 ms is the least delay that the indicator accepts, so it shows almost at once instead of
  // after the default 500.
  settings: (data) => ({ text: data.text('Reading the stock'), displayDelay: 20 }),
  events: 'afterstart complete',
  draw: () => `
    <div class="busy samples">
      <div class="field"><label for="busy-part">Part</label><input id="busy-part" value="Pump seal 40 mm"></div>
      <div class="field"><label for="busy-depot">Depot</label><input id="busy-depot" value="Depot North"></div>
    </div>`,
  open: (busy) => busy.activate(),
});
