/*
 * Describes the file input for the examples, with its defaults, its event and a required field
 * whose `value` attribute already names a file.
 */
import { example } from '../../examples/Example';
import { FILEUPLOAD_DEFAULTS } from './FileUpload';

export default example({
  about: 'A file input that looks like any field, with signs to choose a file and to clear it.',
  control: 'fileupload',
  defaults: FILEUPLOAD_DEFAULTS,
  events: 'change',
  draw: () => `
    <div class="field">
      <label for="protocol" class="required">Test protocol</label>
      <input id="protocol" type="file" class="fileupload host" value="pressure-test-4711.pdf">
    </div>`,
});
