/*
 * Describes the autocomplete for the examples: its defaults and choices, a small fixed source, the
 * markup of one labelled field and a way to open its list.
 */
import { example } from '../../examples/Example';
import { filterModes } from '../listfilter/ListFilter';
import { AUTOCOMPLETE_DEFAULTS } from './Autocomplete';

const FAULTS = [
  'Pump runs dry',
  'Pump seal leaks',
  'Heat pump ices up',
  'Pressure too low',
  'Burner does not start',
];

export default example({
  about: 'A text field that offers the matches of what is typed.',
  control: 'autocomplete',
  defaults: AUTOCOMPLETE_DEFAULTS,
  choices: { filterMode: filterModes.filter((mode) => mode !== 'startsWith') },
  settings: (data) => ({
    source: FAULTS.map((fault, index) => ({ label: data.text(fault), value: data.text(`F${index}`) })),
  }),
  events: 'requestend listopen listclose selected',
  draw: () => `
    <div class="field">
      <label for="fault">Fault found</label>
      <input id="fault" class="autocomplete host" placeholder="Type, for instance, pump">
    </div>`,
  // Hands the source straight to `openList`, so the matches of `pum` appear without a pause or a
  // request.
  open: (autocomplete, host) =>
    autocomplete.openList(String(host.val('pum').val()), autocomplete.settings.source as never),
});
