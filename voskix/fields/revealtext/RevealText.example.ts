/*
 * Declares a sample of the control on a password input that already holds text, and opens it by
 * one call of toggle, which turns the hidden default readable.
 */
import { example } from '../../examples/Example';
import { REVEALTEXT_DEFAULTS } from './RevealText';

export default example({
  about: 'A switch in a password field that shows what was typed, also with Ctrl and Alt.',
  control: 'revealText',
  defaults: REVEALTEXT_DEFAULTS,
  choices: { initialState: ['hide', 'show'] },
  draw: () => `
    <div class="field">
      <label for="door-code">Code of the plant room</label>
      <input type="password" id="door-code" class="host" value="4471-B" autocomplete="off">
    </div>`,
  open: (control) => control.toggle(),
});
