/*
 * Hands example a list to sort by pointer or keys, with a placeholder that takes the dragged
 * item's size.
 */
import { example } from '../../examples/Example';
import { ARRANGE_DEFAULTS } from './Arrange';

export default example({
  about: 'A list whose items can be put into another order by dragging them, or with Alt and an arrow key.',
  control: 'arrange',
  defaults: ARRANGE_DEFAULTS,
  events: 'beforearrange draggingarrange arrangeupdate',
  settings: { useItemDimensions: true },
  // Without the join, the array would put commas between the items.
  draw: () =>
    `<ol class="samples">${['Pump', 'Valve', 'Meter', 'Boiler'].map((text) => `<li>${text}</li>`).join('')}</ol>`,
});
