/*
 * Shows a tree made from nested lists in the page, where classes on the items, links and groups
 * give the starting state. No records are passed; `settle` in the tree turns `useExpandTarget`
 * into an `expandTarget` of "icon".
 */
import { example } from '../../examples/Example';
import { TREE_DEFAULTS } from './Tree';

export default example({
  about: "A tree made from the page's own lists, with check boxes.",
  control: 'tree',
  defaults: TREE_DEFAULTS,
  settings: { selectable: 'multiple', useExpandTarget: true, useStepUI: true },
  events: 'selected unselected expanded collapsed',
  // An open folder carries `is-open` on both its item and its inner list, and a selected node
  // carries `is-selected` on both item and link.
  draw: () => `
    <ul class="tree" aria-label="Inspection">
      <li class="folder is-open">
        <a href="#">Before the work</a>
        <ul class="is-open">
          <li class="is-selected"><a href="#" class="is-selected" data-alert-icon="success">Switch off the power</a></li>
          <li><a href="#" data-alert-icon="alert">Close both valves</a></li>
        </ul>
      </li>
      <li class="folder">
        <a href="#" data-badge="{text: 2, type: info}">After the work</a>
        <ul>
          <li><a href="#">Check for leaks</a></li>
          <li><a href="#">Read the meter</a></li>
        </ul>
      </li>
      <li><a href="#" class="icon-confirm">Have it signed</a></li>
    </ul>`,
});
