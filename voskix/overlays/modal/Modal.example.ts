/*
 * Describes a sample dialog for the example pages: its markup, its settings, the events to follow,
 * and how it is opened and ended.
 */
import { example } from '../../examples/Example';
import { MODAL_DEFAULTS } from './Modal';

export default example({
  about: 'A dialog from the page’s markup. Its primary button waits for the required fields.',
  control: 'modal',
  defaults: MODAL_DEFAULTS,
  choices: { fullsize: [false, 'responsive', 'always'] },
  // Neither button has a callback, so a press on either closes the dialog by itself.
  settings: (data) => ({
    buttons: [
      { text: data.text('Cancel'), cssClass: 'btn-cancel' },
      { text: data.text('Defer job'), isDefault: true },
    ],
  }),
  events: 'beforeopen open afteropen beforeclose close afterclose',
  // The button's `data-modal` has to equal the dialog's id, as that is how the dialog finds its
  // trigger.
  draw: () => `<button type="button" class="btn-secondary" data-modal="defer-job">Defer the job</button>
    <div class="modal host" id="defer-job"><div class="modal-content">
      <div class="modal-header"><h1 class="modal-title">Defer order 80001234</h1></div>
      <div class="modal-body">
        <p>The dispatcher is told, and plans another visit.</p>
        <div class="field">
          <label for="defer-reason" class="required">Reason</label>
          <input id="defer-reason" data-validate="required">
        </div>
      </div>
    </div></div>`,
  open: (modal) => modal.open(),
  end: (modal) => modal.destroy(),
  stays: ['.modal-body-wrapper'],
});
