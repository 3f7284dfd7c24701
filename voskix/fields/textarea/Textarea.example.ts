/*
 * Describes one demonstration of a text area that grows to at most 240 pixels and counts down from
 * 400 characters, starting with the text in its markup.
 */
import { example } from '../../examples/Example';
import { TEXTAREA_DEFAULTS } from './Textarea';

export default example({
  about: 'A field of several lines that grows with its text, counts it and prints it whole.',
  control: 'textarea',
  defaults: TEXTAREA_DEFAULTS,
  settings: { autoGrow: true, autoGrowMaxHeight: 240, maxLength: 400 },
  draw: () => `
    <div class="field">
      <label for="work-done">Work done</label>
      <textarea id="work-done" class="textarea host">Replaced the circulation pump and bled the system. The pressure held at 1.8 bar for thirty minutes.</textarea>
    </div>`,
});
