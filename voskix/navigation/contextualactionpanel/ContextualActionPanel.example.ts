/*
 * Sets up a demo of the panel: `draw` gives the button that opens it, `settings` the title, form
 * and Save button of the dialog.
 */
import { example } from '../../examples/Example';
import { CONTEXTUALACTIONPANEL_DEFAULTS } from './ContextualActionPanel';

export default example({
  about: 'A dialog with a toolbar for its header, for a small task beside the page.',
  control: 'contextualactionpanel',
  defaults: CONTEXTUALACTIONPANEL_DEFAULTS,
  // The content is plain markup without an id, so the control builds a panel around it and makes
  // up the id.
  settings: (data) => ({
    title: data.text('Meter reading'),
    content: data.markup(`
      <p>Circulation pump, pump hall 2. The last reading was 12,480 hours.</p>
      <div class="field"><label for="running-hours">Running hours</label><input id="running-hours" type="text"></div>`),
    modalSettings: {
      useFlexToolbar: true,
      showCloseBtn: true,
      buttons: [{ text: data.text('Save'), isDefault: true }],
    },
  }),
  events: 'beforeopen open afteropen beforeclose close afterteardown',
  open: (panel) => panel.open(),
  draw: () => '<button type="button" class="btn-secondary">Enter a reading</button>',
});
