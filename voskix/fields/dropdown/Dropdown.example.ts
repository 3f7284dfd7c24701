/*
 * Hands `example` one object that describes the dropdown: defaults and choices imported from the
 * control, the names of its events, and two functions. `draw` returns the markup as a string, and
 * `open` is given a dropdown and opens its list.
 */
import { example } from '../../examples/Example';
import { DROPDOWN_DEFAULTS, moveSelectedOpts } from './Dropdown';

export default example({
  about: 'A field with a searchable list, in place of a select: with groups, icons and badges.',
  control: 'dropdown',
  defaults: DROPDOWN_DEFAULTS,
  choices: { moveSelected: moveSelectedOpts },
  events: 'listopened listclosed change selected',
  // `van-12` is selected from the start and `harbour` cannot be chosen. `main` writes its icon as
  // an object with a class, where the others give a plain name.
  draw: () => `
    <div class="field">
      <label for="warehouse">Take from</label>
      <select id="warehouse" class="dropdown host" placeholder="Choose a warehouse">
        <option class="clear" value=""></option>
        <optgroup label="On the road">
          <option value="van-12" data-icon="inventory" data-badge="14" selected>My van</option>
          <option value="van-07" data-icon="contacts" data-badge="3" data-badge-color="amber07">Van of Ines Duarte</option>
        </optgroup>
        <optgroup label="Depots">
          <option value="north" data-icon="warehouse">Depot North</option>
          <option value="harbour" data-icon="warehouse" disabled>Harbour depot, closed today</option>
          <option value="main" data-icon="{icon: 'swatch', class: 'emerald06'}">Main warehouse</option>
        </optgroup>
      </select>
    </div>`,
  open: (dropdown) => dropdown.open(),
});
