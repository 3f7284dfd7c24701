/*
 * Describes a sample wizard of four steps, with its settings, its element and the action that
 * moves it on.
 */
import { example } from '../../examples/Example';
import { WIZARD_DEFAULTS } from './Wizard';

export default example({
  about: 'The steps of a task as a bar of ticks.',
  control: 'wizard',
  defaults: WIZARD_DEFAULTS,
  events: 'beforeactivate activated',
  settings: (data) => ({
    ticks: [
      { label: data.text('Safety check'), shortLabel: data.text('Safety'), href: data.url('#') },
      { label: data.text('Time and material'), shortLabel: data.text('Report'), state: 'current' },
      { label: data.text('Photos') },
      { label: data.text('Customer signature'), shortLabel: data.text('Sign'), state: 'is-disabled' },
    ],
  }),
  // Moves from the second step to "Photos" at position 2, which marks the two before it as
  // complete.
  open: (wizard) => wizard.activate(2),
  draw: () => '<div class="wizard"></div>',
});
