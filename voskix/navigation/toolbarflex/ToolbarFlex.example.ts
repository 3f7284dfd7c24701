/*
 * Describes the flex toolbar for the collection of examples: the control's own defaults, the
 * markup to draw, and a click on the more button as the way to open it.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { sampleButtons } from '../toolbar/sampleButtons';
import { TOOLBAR_FLEX_DEFAULTS } from './ToolbarFlex';

export default example({
  about: 'A bar of sections with one tab stop. Items that do not fit move into the more menu.',
  control: 'toolbarflex',
  defaults: TOOLBAR_FLEX_DEFAULTS,
  events: 'selected',
  // The more section brings a menu entry of its own, so the menu has something to offer beside the
  // copies of buttons that do not fit.
  draw: () => `
    <div class="flex-toolbar">
      <div class="toolbar-section title"><h2>Van stock</h2></div>
      <div class="toolbar-section buttonset">${sampleButtons()}</div>
      <div class="toolbar-section search">
        <input class="searchfield" aria-label="Search parts" placeholder="Part or number" data-options="{collapsible: true}">
      </div>
      <div class="toolbar-section more">
        <button type="button" class="btn-actions">${createIcon('more')}<span class="audible">More actions</span></button>
        <ul class="popupmenu"><li><a href="#">Count the stock</a></li></ul>
      </div>
    </div>`,
  open: (_toolbar, host) => host.find('.btn-actions')[0]?.click(),
  stays: ['.searchfield-wrapper'],
});
