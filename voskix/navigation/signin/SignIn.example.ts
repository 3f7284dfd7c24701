/*
 * Gives the `signin` control a sample form to run on, and opens it by sending a made-up Caps Lock
 * key press to the password field.
 */
import { controlOf } from '../../core/Control';
import { example } from '../../examples/Example';
import './SignIn';

export default example({
  about: 'Warns in the password field of a form while Caps Lock is on.',
  control: 'signin',
  open: (_form, host) =>
    host
      .find('[type="password"]')[0]
      ?.dispatchEvent(new KeyboardEvent('keypress', { key: 'A', modifierCapsLock: true, bubbles: true })),
  // The toast belongs to the body, not to the form, so it needs an end of its own.
  end: (form) => {
    form.destroy();
    controlOf(document.body, 'toast')?.destroy();
  },
  draw: () => `
    <form class="signin samples">
      <div class="field"><label for="signin-user">User name</label><input id="signin-user" autocomplete="username"></div>
      <div class="field">
        <label for="signin-password">Password</label>
        <input id="signin-password" type="password" autocomplete="current-password">
      </div>
    </form>`,
});
