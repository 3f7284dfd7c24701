/*
 * Describes a sample checklist with a toolbar above an empty list that the control fills from its
 * settings. When opened it starts adding an item, which shows the name field.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { LISTBUILDER_DEFAULTS } from './ListBuilder';

const CHECKS = ['Lock the main switch', 'Drain the housing', 'Change the seal', 'Test run'];
/**
 * Holds the action, the icon and the label in that order. The buttons show just an icon, so the
 * label is also their accessible name.
 */
const BUTTONS = [
  ['add', 'add', 'Add'],
  ['goup', 'up-arrow', 'Move up'],
  ['godown', 'down-arrow', 'Move down'],
  ['edit', 'edit', 'Rename'],
  ['delete', 'delete', 'Delete'],
].map(
  ([action, icon, name]) =>
    `<button type="button" class="btn-icon" data-action="${action}" aria-label="${name}" title="${name}">${createIcon(icon)}</button>`,
);

export default example({
  about: 'An ordered list of texts that the user adds, renames, moves and deletes.',
  control: 'listbuilder',
  defaults: LISTBUILDER_DEFAULTS,
  events: 'selected afteradd entereditmode exiteditmode aftergoup aftergodown arrangeupdate afterdelete',
  // Values run from 1 to 4, and the second text starts out selected.
  settings: (data) => ({
    dataset: CHECKS.map((text, index) => ({
      text: data.text(text),
      value: index + 1,
      selected: index === 1,
    })),
  }),
  open: (builder) => builder.addItem(),
  draw: () => `
    <div class="listbuilder">
      <div class="toolbar"><div class="buttonset">${BUTTONS.join('')}</div></div>
      <div class="listview"></div>
    </div>`,
});
