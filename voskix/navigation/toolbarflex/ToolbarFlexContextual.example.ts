/*
 * Defines one demo of the flex toolbar: draw returns the markup as a string, and open acts on the
 * toolbar once there is one.
 */
import { example } from '../../examples/Example';
import { sampleButtons } from '../toolbar/sampleButtons';
import { TOOLBAR_FLEX_DEFAULTS } from './ToolbarFlex';

export default example({
  about: 'The toolbar over selected rows: five buttons at most, and the rest in a more menu of its own.',
  control: 'toolbarflex',
  defaults: TOOLBAR_FLEX_DEFAULTS,
  events: 'selected',
  draw: () => `
    <div class="flex-toolbar contextual-toolbar">
      <div class="toolbar-section title">3 parts selected</div>
      <div class="toolbar-section buttonset">
        ${sampleButtons()}
        <button type="button" class="btn"><span>Return</span></button>
      </div>
    </div>`,
  // An empty more set has no first element, and then nothing is clicked.
  open: (toolbar) => toolbar.more[0]?.click(),
});
