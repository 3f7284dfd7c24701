/*
 * Describes a sample page made of plain markup, which shows how buttons, fields, switches and
 * notes look from their classes and attributes alone.
 */
import { example } from '../examples/Example';

export default example({
  about: 'What every page has without a script: buttons, fields, switches and signs.',
  // Labels and the error message are tied to their fields by id: `for` has to match the field, and
  // `aria-describedby` the message. Changing one side alone breaks the link without any visible
  // sign. The ids must also be free in the page that shows the sample.
  draw: () => `
    <div class="samples">
      <p>
        <button type="button" class="btn-primary">Next step</button>
        <button type="button" class="btn-secondary">Another way</button>
        <button type="button" class="btn-tertiary">Less important</button>
        <button type="button" class="btn-modal-delete">Delete</button>
        <button type="button" class="btn-secondary" disabled>Not now</button>
      </p>
      <div class="field"><label for="serial" class="required">Serial number</label><input id="serial" value="A-4711"></div>
      <div class="field">
        <label for="reading">Meter reading</label>
        <input id="reading" class="error" aria-invalid="true" aria-describedby="reading-error" value="12x">
        <p class="error-message" id="reading-error">Only digits, please</p>
      </div>
      <label class="check"><input type="checkbox" checked><span>Done</span></label>
      <label class="check"><input type="checkbox" class="switch" checked><span>Ready for work</span></label>
      <div class="note">A note in small letters, and <a href="#Styles">a link</a></div>
    </div>`,
});
