/*
 * Describes the multiselect for the examples: its defaults, the choices for one setting, the
 * markup, and how to open it. Two options start selected, so tags are there to see at once.
 */
import { example } from '../../examples/Example';
import { moveSelectedOpts } from '../dropdown/Dropdown';
import { MULTISELECT_DEFAULTS } from './MultiSelect';

export default example({
  about: 'A dropdown in which several options are chosen, here shown as tags.',
  control: 'multiselect',
  defaults: MULTISELECT_DEFAULTS,
  choices: { moveSelected: moveSelectedOpts },
  settings: { showTags: true, showSelectAll: true },
  events: 'change selected',
  draw: () => `
    <div class="field">
      <label for="protection">Protection worn</label>
      <select id="protection" class="multiselect host" multiple placeholder="Nothing chosen">
        <option selected>Gloves</option>
        <option>Ear defenders</option>
        <option selected>Safety glasses</option>
        <option>Helmet</option>
        <option disabled>Harness</option>
      </select>
    </div>`,
  // The control has no open method of its own, so its dropdown is asked.
  open: ({ dropdown }) => dropdown?.open(),
});
