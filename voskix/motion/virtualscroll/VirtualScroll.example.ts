/*
 * Describes a sample of the virtualscroll control: 100,000 rows, and the nested box, viewport and
 * contents elements that the control looks up by class.
 */
import { example } from '../../examples/Example';
import { VIRTUALSCROLL_DEFAULTS } from './VirtualScroll';

export default example({
  about: 'A long list of which the page holds only the rows in view.',
  control: 'virtualscroll',
  defaults: VIRTUALSCROLL_DEFAULTS,
  settings: {
    data: Array.from({ length: 100_000 }, (_, index) => index),
    // The items are bare numbers, without the productName field that the default template reads.
    itemTemplate: (index: number) => `<div class="sample-row">Reading ${index + 1}</div>`,
  },
  stays: ['.contents > div', '[style]'], // the rows that were drawn last
  draw: () => `
    <div>
      <div class="jov-virtual-scroll" style="overflow: auto" tabindex="0" role="region" aria-label="Rows">
        <div class="jov-virtual-scroll-viewport"><div class="contents"></div></div>
      </div>
    </div>`,
});
