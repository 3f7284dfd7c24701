import { example } from '../examples/Example';
import './plugins';

export default example({
  about: 'Checks the fields of a form by the rules that they name, and shows what it finds.',
  control: 'validate',
  events: 'error alert valid aftervalidate validated',
  draw: () => `<form class="samples" data-validate-on="submit" novalidate>
    <div class="field">
      <label for="valid-serial" class="required">Serial number</label>
      <input id="valid-serial" data-validate="required">
    </div>
    <div class="field">
      <label for="valid-mail">Send the report to</label>
      <input id="valid-mail" value="m.berg@example" data-validate="email" data-error-type="tooltip">
    </div>
    <div class="field">
      <label for="valid-copy">Copy to</label>
      <input id="valid-copy" value="dispatch@example.com" data-validate="emailPositive">
    </div>
    <div class="field">
      <label for="valid-hours">Operating hours</label>
      <input id="valid-hours" value="18250">
    </div>
    <fieldset>
      <legend class="sample-label">Is the pump running again?</legend>
      <label class="check"><input type="radio" name="valid-runs" data-validate="required">Yes</label>
      <label class="check"><input type="radio" name="valid-runs">No</label>
    </fieldset>
    <p><button type="submit" class="btn-primary">Check</button></p>
  </form>`,
  settings: (data) => ({ message: data.markup('That is <b>4,000 h</b> more than at the last visit') }),
  open: ({ settings }, form) => {
    form.find('#valid-hours').addMessage({ message: settings.message, type: 'alert', inline: true });
    form.trigger('submit').find('#valid-mail').trigger('focus');
  },
  end: (validator, form) => {
    form.resetForm();
    validator.destroy();
  },
});
