/*
 * Places a collapsible search field in the button set of a toolbar and opens it by focusing the
 * input, so that the control expands through its own focus handling, as it does for a user.
 */
import { example } from '../../examples/Example';
import { SEARCHFIELD_COLLAPSE_MODES, SEARCHFIELD_DEFAULTS } from './SearchField';

export default example({
  about: 'A search field in a toolbar: an icon until it gets the focus.',
  control: 'searchfield',
  defaults: SEARCHFIELD_DEFAULTS,
  choices: { collapsible: SEARCHFIELD_COLLAPSE_MODES },
  settings: { collapsible: true, clearable: true },
  events: 'expanded collapsed cleared',
  draw: () => `
    <div class="toolbar has-title header">
      <div class="title">Service orders</div>
      <div class="buttonset">
        <input class="searchfield host" aria-label="Search orders" placeholder="Order or customer">
      </div>
    </div>`,
  open: (_field, host) => host[0]?.focus(),
  stays: ['.searchfield-wrapper'],
});
