/*
 * Describes a sample field made of a serial number input, an actions button and the list with that
 * button's menu entries, and opens the menu through the button's control, or does nothing where
 * there is none.
 */
import { example } from '../../examples/Example';
import './FieldOptions';

export default example({
  about: 'An actions button that belongs to a field.',
  control: 'fieldoptions',
  draw: () => `
    <div class="field">
      <label for="serial">Serial number</label>
      <input id="serial" class="field-options host" value="HP-2291-0457">
      <button type="button" class="btn-icon btn-actions">
        <svg class="icon" aria-hidden="true"><use href="#icon-more"></use></svg>
        <span class="audible">Actions for the serial number</span>
      </button>
      <ul class="popupmenu">
        <li><a href="#">Scan the plate</a></li>
        <li><a href="#">Show the history</a></li>
      </ul>
    </div>`,
  open: ({ popupmenuApi }) => popupmenuApi?.open(),
});
