// Adding, moving and deleting. A change may wait for a handler, so each looks its item up again when it runs.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import { closeField, finishEdit } from './editing';
import { nameRecords } from './entries';
import type { ListBuilder } from './ListBuilder';
import { withText } from './settings';
import { arrangeItems } from './wiring';

export function addItem(this: ListBuilder): void {
  finishEdit(this);
  this.offer('beforeadd', undefined, (isAwaited) => {
    // Read when the answer arrives, so the new item goes behind whatever is selected then: at 2 if
    // item 1 is selected, at 0 if none is.
    const selected = this.recordOf(this.selectedItem);
    const index = selected ? selected.index + 1 : 0;
    const item = $(withText(this.settings.templateNewItem, translate('NewItem')).trim());
    if (selected) selected.data.node.after(item);
    else this.ul.prepend(item);
    const data = this.extractNodeData(item);
    // The record must be in place before the click and the edit below, since both may look the
    // item up.
    this.dataset.splice(index, 0, data);
    nameRecords(this.listApi, [data]);
    this.updateAttributes();
    this.updateLvAutomationAttributes(item);
    // Editing works on the selected item, so the new one has to be selected first. If the user has
    // gone on, neither happens and the focus stays where it is.
    if (isAwaited) item.trigger('click');
    arrangeItems(this);
    if (isAwaited) this.editItem(true);
    this.ask('afteradd', { index, data });
  });
}

function move(builder: ListBuilder, way: 'goup' | 'godown'): void {
  finishEdit(builder);
  const item = builder.selectedItem;
  const step = way === 'goup' ? -1 : 1;
  const asked = builder.recordOf(item);
  // At either end of the list there is no neighbour, so not even the "before" event is raised.
  if (!asked || !builder.dataset[asked.index + step]) return;
  builder.offer(`before${way}`, asked, () => {
    // The list may have changed during the wait, so both the position and the neighbour are
    // determined anew.
    const from = builder.recordOf(item);
    const neighbour = from && builder.dataset[from.index + step];
    if (!from || !neighbour) return;
    // The neighbour moves, so that the item keeps the focus.
    item[step < 0 ? 'after' : 'before'](neighbour.node);
    item[0]?.scrollIntoView?.({ block: 'nearest' });
    builder.updateAttributes();
    // Follows the markup: moving c up in a, b, c takes it from 2 to 1 in the records as well. The
    // record found above keeps the old index for the event.
    builder.arrayIndexMove(builder.dataset, from.index, from.index + step);
    builder.tellChange(`after${way}`, {
      data: from.data,
      index: from.index + step,
      indexBeforeMove: from.index,
    });
  });
}
export function moveItemUp(this: ListBuilder): void {
  move(this, 'goup');
}
export function moveItemDown(this: ListBuilder): void {
  move(this, 'godown');
}

export function deleteItem(this: ListBuilder): void {
  finishEdit(this);
  // Held on to across the wait, so a later selection does not change which item is deleted.
  const item = this.selectedItem;
  const asked = this.recordOf(item);
  if (!asked) return;
  this.offer('beforedelete', asked, () => {
    const record = this.recordOf(item);
    if (!record) return;
    // An edit opened on this item during the wait is closed without a commit, as its record is
    // about to go.
    if (this.edit?.item.is(item)) closeField(this);
    // While the answer was awaited, the user may have selected another item.
    if (item.hasClass('is-selected')) this.listApi?.removeAllSelected();
    else item.remove();
    this.updateAttributes();
    this.dataset.splice(record.index, 1);
    // The event carries the index that the item had before it was removed.
    this.ask('afterdelete', record);
  });
}
