// Renaming an item. An option may hold no field, so the field stands behind the list and lies over the item.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import type { ListBuilder } from './ListBuilder';
import { withText } from './settings';

export interface Edit {
  readonly item: JQuery;
  readonly input: JQuery;
  readonly isNew: boolean;
}

export function editItem(this: ListBuilder, isNew = false): void {
  const item = this.selectedItem;
  // A second call on the same item commits, so one button can open and close the edit. An item
  // that was just added still counts as new then.
  if (item.hasClass('is-editing')) this.commitEdit(item, isNew || this.edit?.isNew);
  else this.makeEditable(item, isNew);
}

export function makeEditable(this: ListBuilder, target: JQuery | HTMLElement, isNew = false): void {
  const item = $(target);
  const asked = this.recordOf(item);
  if (!asked) return;
  this.offer('beforeedit', asked, (isAwaited) => {
    const record = this.recordOf(item);
    // Once the user has gone on, opening the field would take the focus away from them.
    if (!record || !isAwaited) return;
    // Another edit may have begun during the wait, and there is room for one at a time.
    finishEdit(this);
    const input = $<HTMLInputElement>('<input type="text" name="edit-input" class="edit-input">')
      .attr({ 'aria-label': translate('EditItem'), value: item.find('.item-content').text().trim() })
      .insertAfter(this.ul);
    // Reads the position of the item afresh, so it can run again when the window is resized.
    const place = (): void =>
      void input.css({ top: item[0]?.offsetTop ?? 0, height: item.outerHeight() ?? '' });
    this.edit = { item: item.addClass('is-editing'), input, isNew };
    place();
    this.after(0, () => {
      input[0]?.focus();
      input[0]?.select();
    });

    // The shared ".edit" ending lets closing the field remove these handlers together.
    this.listen(window, 'resize.edit', place);
    this.listen(input, 'click.edit', (event) => event.stopPropagation());
    this.listen(input, 'blur.edit', () => this.commitEdit(item, isNew));
    this.listen(input, 'keydown.edit', (event) => {
      // During composition with an input method, Enter confirms the characters and must not end
      // the edit.
      if (event.key !== 'Enter' || event.originalEvent?.isComposing) return;
      event.preventDefault();
      this.commitEdit(item, isNew);
      this.listApi?.focus(item);
    });
    this.ask('entereditmode', record);
  });
}

export function commitEdit(this: ListBuilder, target: JQuery | HTMLElement, isNew = false): void {
  const record = this.recordOf(target);
  // Makes a repeated commit harmless, for instance a blur that follows Enter: the edit is gone and
  // nothing is told twice.
  if (!record || !this.edit?.item.is(target)) return;
  const text = String(this.edit.input.val());
  // A new item named "pump" gets "pump" as text and value. A renamed one keeps its value, so
  // whatever refers to it still finds it.
  Object.assign(record.data, isNew ? { text, value: text } : { text });
  if (isNew) record.data.node.attr('data-value', text);
  closeField(this);
  record.data.node.find('.item-content').html(withText(this.settings.templateItemContent, text));
  this.tellChange('exiteditmode', record);
}

/** Commits the edit that is under way, if there is one. */
export function finishEdit(builder: ListBuilder): void {
  if (builder.edit) builder.commitEdit(builder.edit.item, builder.edit.isNew);
}
export function closeField(builder: ListBuilder): void {
  // The handlers go before the field does, since removing a focused input can raise a blur that
  // would commit again.
  builder.off('.edit');
  builder.edit?.input.remove();
  builder.edit?.item.removeClass('is-editing');
  builder.edit = undefined;
}

export function moveCursorToEnd(
  this: ListBuilder,
  target: JQuery<HTMLInputElement> | HTMLInputElement,
): void {
  const [input] = $(target);
  // Equal start and end give a bare cursor: for "pump" both are 4, behind the last letter.
  this.after(100, () => input?.setSelectionRange(input.value.length, input.value.length));
}
