/*
 * Hands example an ordered list of four items to sort by dragging, with the control's defaults and
 * two event names.
 */
import { example } from '../examples/Example';
import { ARRANGE_DEFAULTS } from './Arrange';

export default example({
  about: 'A list whose items can be put into another order by dragging them.',
  control: 'arrange',
  defaults: ARRANGE_DEFAULTS,
  events: 'dragstart arrangeupdate',
  draw: () =>
    `<ol class="samples">${['Pump', 'Valve', 'Meter', 'Boiler'].map((text) => `<li>${text}</li>`).join('')}</ol>`,
});
