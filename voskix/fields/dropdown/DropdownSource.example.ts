/*
 * Sets up an example page for a dropdown whose options come from generated data, so the `select`
 * is drawn empty.
 */
import { example } from '../../examples/Example';
import { DROPDOWN_DEFAULTS, reloadSourceStyles } from './Dropdown';

/**
 * Taken in turn by the remainder of the index: for index 7, 7 % 5 is 2, which gives `Pipe 1/2"`
 * with the number M-1007.
 */
const KINDS = ['Ball valve', 'Gasket', 'Pipe 1/2"', 'Pressure gauge', 'Pump seal'];

export default example({
  about: 'A dropdown of 2,000 parts from a source, of which only those in view are drawn.',
  control: 'dropdown',
  defaults: DROPDOWN_DEFAULTS,
  choices: { reload: reloadSourceStyles },
  settings: (data) => ({
    empty: true,
    virtualScroll: true,
    source: Array.from({ length: 2000 }, (_, index) => ({
      value: data.text(`M-${1000 + index}`),
      label: data.text(`${KINDS[index % KINDS.length]}, M-${1000 + index}`),
    })),
  }),
  events: 'requeststart requestend change',
  draw: () => `
    <div class="field">
      <label for="part">Part</label>
      <select id="part" class="dropdown host" placeholder="Name or number"></select>
    </div>`,
  open: (dropdown) => dropdown.open(),
  stays: ['option'],
});
