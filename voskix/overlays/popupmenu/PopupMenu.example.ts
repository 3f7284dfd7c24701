/*
 * Describes the popup menu for the examples: a button with a list beside it, the trigger choices a
 * reader can try, and a script that brings the menu into a telling state.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { POPUPMENU_DEFAULTS } from './PopupMenu';
import { renderItem } from './records';

export default example({
  about: 'A menu of actions and choices, with icons, sections and submenus.',
  control: 'popupmenu',
  defaults: POPUPMENU_DEFAULTS,
  choices: { trigger: ['click', 'rightClick', 'immediate'] },
  events: 'beforeopen afteropen open show-submenu selected close',
  // The list follows the button directly, which is where the control looks when no menu is named.
  draw: (data) =>
    `<button type="button" class="btn-menu btn-secondary">Job actions${createIcon('dropdown')}</button>${renderItem(
      [
        { text: data.text('Call the customer'), icon: 'phone' },
        { text: data.text('Add a note'), icon: 'notes' },
        {
          text: data.text('Report'),
          submenu: [{ text: data.text('Time') }, { text: data.text('Material') }],
        },
        { text: data.text('Close the job'), icon: 'check', disabled: true },
        { separator: true, heading: data.text('Priority'), nextSectionSelect: 'single' },
        { text: data.text('Normal') },
        { text: data.text('Urgent'), id: 'urgent' },
      ],
    )}`,
  stays: ['.is-checked'],
  // "Report" alone has a submenu, so `.submenu` finds a single item to open.
  open: (menu) => {
    menu.open();
    menu.select(menu.menu.find('#urgent'));
    menu.openSubmenu(menu.menu.children('.submenu'));
  },
});
