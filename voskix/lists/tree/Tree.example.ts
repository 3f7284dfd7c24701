/*
 * Shows a sortable tree built from records, with a context menu and a folder filled on demand. The
 * records start the tree with one open folder, one empty folder and a plain node. Once it is open,
 * `open` looks up the empty folder by its id and expands it through the jQuery plugin, and
 * `source` supplies its two children.
 */
import { example } from '../../examples/Example';
import { TREE_DEFAULTS } from './Tree';

export default example({
  about:
    'A hierarchy to open, select from and reorder. The parts of the boiler are loaded when it is opened.',
  control: 'tree',
  defaults: TREE_DEFAULTS,
  choices: { selectable: ['single', 'multiple'], expandTarget: ['node', 'icon'] },
  // `menuId` has to match the id of the second list in `draw`.
  settings: ({ text, url }) => ({
    sortable: true,
    showChildrenCount: true,
    menuId: 'plant-menu',
    // The request is ignored and the answer comes at once, so any folder that asked would get
    // these same two nodes.
    source: (_request, respond) =>
      respond([{ text: text('Burner') }, { text: text('Safety valve'), href: url('#valve') }]),
    dataset: [
      {
        id: 'cooling',
        text: text('Cooling circuit'),
        open: true,
        children: [
          {
            text: text('Circulation pump'),
            children: [{ text: text('Impeller') }, { text: text('Shaft seal') }],
          },
          {
            text: text('Heat exchanger'),
            href: url('#exchanger'),
            selected: true,
            badge: { text: text('2'), type: 'error' },
          },
          { text: text('Old filter'), disabled: true },
          {
            type: 'dropdown',
            text: 'auto',
            data: [
              { value: 'auto', text: text('Automatic') },
              { value: 'hand', text: text('By hand') },
            ],
          },
        ],
      },
      { id: 'boiler', text: text('Boiler'), children: [] },
      { text: text('Tools on site'), icon: 'icon-tools' },
    ],
  }),
  events: 'selected unselected expanded collapsed menuopen menuselect sortstart sortend',
  open: (tree) => tree.findById('boiler')?.node?.expand(),
  draw: () => `
    <ul class="host" aria-label="Plant"></ul>
    <ul id="plant-menu" class="popupmenu">
      <li><a href="#">Show history</a></li>
      <li><a href="#">Replace</a></li>
    </ul>`,
});
