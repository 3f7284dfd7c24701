/*
 * Gives `example` a summary, the control's name, its events and the markup of a sample button.
 */
import { example } from '../../examples/Example';
import './HideFocus';

export default example({
  about: 'Shows the focus ring only when the focus has come by keyboard.',
  control: 'hideFocus',
  events: 'hidefocusadd hidefocusremove',
  draw: () => '<button type="button" class="btn-secondary">Press me, or come by Tab</button>',
});
