/*
 * Describes a toolbar demo: its markup, its settings over the defaults, and the step that opens
 * its more menu.
 */
import { example } from '../../examples/Example';
import { sampleButtons } from './sampleButtons';
import { TOOLBAR_DEFAULTS } from './Toolbar';

export default example({
  about: 'A title and a row of buttons. Those that do not fit move into the more menu.',
  control: 'toolbar',
  defaults: TOOLBAR_DEFAULTS,
  settings: { maxVisibleButtons: 5 },
  events: 'selected navigate',
  draw: () => `
    <div class="toolbar">
      <div class="title">Van stock</div>
      <div class="buttonset">
        <input class="searchfield" aria-label="Search parts" placeholder="Part or number">
        ${sampleButtons()}
      </div>
    </div>`,
  // The more menu is started with a click trigger, so a click opens it; an empty `more` is
  // skipped.
  open: (toolbar) => toolbar.more[0]?.click(),
  stays: ['.searchfield-wrapper'],
});
