// The actions as a popup menu beside the trigger. Its handlers are bound as ".popupmenu".
import $ from 'jquery';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import type { ActionSheet, CloseReason } from './ActionSheet';
import { actionContent } from './markup';

/**
 * Builds a new list for each opening and hands it to a popup menu, which removes it when
 * destroyed.
 */
export function openPopupMenu(this: ActionSheet): void {
  const { actions, attributes, autoFocus } = this.settings;
  const items = actions.map((action, index) =>
    $('<li class="jov-action-menu-item">')
      .attr('data-index', index)
      .append($('<a href="#">').append(actionContent(action))),
  );
  const menu = $('<ul>').append(items).insertAfter(this.element);
  new PopupMenu(this.element, {
    autoFocus,
    attributes,
    menu,
    offset: { y: 10 },
    trigger: 'immediate',
    removeOnDestroy: true,
  });

  this.hasPopupmenuEvents = true;
  this.on('selected.popupmenu', (_event, link?: JQuery) => {
    // The link in the item with `data-index` 1 gives the sheet's second button. Without a link the
    // index is NaN, no button is found, and nothing is selected.
    const button = this.actionElems[Number.parseInt(link?.closest('li').attr('data-index') ?? '', 10)];
    if (button) this.doSelect(button, false, true);
  });
  this.on('afteropen.popupmenu', () => this.focus());
  // Reached when the popup menu closes by itself; a cancelled close also runs `onCancel`.
  this.on('close.popupmenu', (_event, isCancelled?: boolean) => {
    if (isCancelled) this.doCancel(undefined, false, true);
    else this.close();
  });
}

export function closePopupMenu(this: ActionSheet, reason?: CloseReason): void {
  // The handlers must go first, or the menu's own `close` event would lead back into this method.
  this.removePopupmenuEvents();
  this.popupmenuAPI?.close(reason === 'cancel');
  this.triggerCloseEvent(reason);
}

export function removePopupmenuEvents(this: ActionSheet): void {
  this.off('.popupmenu');
  this.hasPopupmenuEvents = false;
}
