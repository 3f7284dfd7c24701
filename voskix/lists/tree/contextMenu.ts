/*
 * Binds one delegated handler to the node links, which ends the menu of the node clicked before,
 * opens a new one at the click and reports it through the tree.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { LINKS } from './nodes';
import type { Tree } from './Tree';

/** Makes the list with an id the context menu of all nodes. */
export function attachMenu(this: Tree, menuId?: string | null): void {
  if (!menuId) return;
  this.off('contextmenu');
  this.on('contextmenu', LINKS, (event) => {
    const node = $(event.currentTarget);
    // popupEl still names the former node here, so its menu must end before the next line moves
    // on.
    controlOf(this.popupEl, 'popupmenu')?.destroy();
    this.popupEl = node;
    const { menu } = new PopupMenu(node, {
      menuId,
      eventObj: event.originalEvent ?? null,
      trigger: 'immediate',
      attachToBody: true,
    });
    this.off('selected.menu');
    this.listen(node, 'selected.menu', (_event, item: JQuery) => void this.ask('menuselect', { node, item }));
    this.ask('menuopen', { menu, node });
    return false;
  });
}
