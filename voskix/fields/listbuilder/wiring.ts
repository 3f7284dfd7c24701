// The buttons and the dragging, and what they set off.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { ArrangeStatus } from '../../motion/arrange/Arrange';
import '../../motion/arrange/Arrange';
import '../../overlays/tooltip/Tooltip';
import { finishEdit } from './editing';
import type { ItemEvent, ListBuilder } from './ListBuilder';
import { withText } from './settings';

const BUTTONS = [
  ['btnAdd', 'add', 'addItem'],
  ['btnGoUp', 'goup', 'moveItemUp'],
  ['btnGoDown', 'godown', 'moveItemDown'],
  ['btnEdit', 'edit', 'editItem'],
  ['btnDelete', 'delete', 'deleteItem'],
] as const;

function buttonsOf({ element, settings }: ListBuilder, key: (typeof BUTTONS)[number][0]): JQuery {
  const given = settings[key];
  if (typeof given !== 'string') return given;
  return element.find('[data-action]').filter((_index, each) => each.dataset.action === given);
}

export function setElements(this: ListBuilder): ListBuilder {
  this.topButtons = $();
  for (const [key, suffix] of BUTTONS) {
    const buttons = buttonsOf(this, key);
    this.settings[key] = buttons;
    this.mark(buttons, `listbuilder-btn-${suffix}`);
    this.topButtons = this.topButtons.add(buttons);
  }
  for (const button of this.topButtons)
    if (!controlOf(button, 'tooltip')) this.childControl(button, 'tooltip');
  this.arrangeApi?.destroy();
  this.ul = this.listApi?.element.find('ul, ol').first() ?? $();
  arrangeItems(this);
  return this;
}

/** Makes all items draggable, new ones too. */
export function arrangeItems(builder: ListBuilder): void {
  const { handle, templateNewItem: placeholder } = builder.settings;
  builder.arrangeApi = builder.childControl(builder.ul, 'arrange', { handle, placeholder });
  // Arrange has made each item a tab stop, but the list has only one.
  const stop = builder.selectedItem.length ? builder.selectedItem : builder.items.first();
  builder.items.not(stop).removeAttr('tabindex');
  builder.listApi?.setTabStop(stop);
}

export function bindHandlers(builder: ListBuilder): void {
  const { ul, settings } = builder;
  builder.off('.wiring');
  for (const [key, , operation] of BUTTONS)
    builder.listen(buttonsOf(builder, key), 'click.wiring', () => builder[operation]());
  // The field keeps the focus, or its edit would end before the click, which would then begin another.
  builder.listen(buttonsOf(builder, 'btnEdit'), 'mousedown.wiring', (event) => {
    if (builder.edit) event.preventDefault();
  });

  builder.listen(ul, 'beforearrange.wiring', (_event, { start }: ArrangeStatus) => {
    if (start?.hasClass('is-disabled')) return false;
    finishEdit(builder);
    const text = builder.recordOf(start)?.data.text ?? '';
    const placeholder = builder.arrangeApi?.placeholders.attr('data-value', text);
    placeholder?.find('.item-content').html(withText(settings.templateItemContent, text));
    return undefined;
  });
  builder.listen(ul, 'arrangeupdate.wiring', (_event, { end, endIndex = 0 }: ArrangeStatus) => {
    builder.updateAttributes();
    // Items may have gone during the drag.
    const indexBeforeMove = builder.recordOf(end)?.index ?? endIndex;
    if (indexBeforeMove === endIndex) return;
    builder.arrayIndexMove(builder.dataset, indexBeforeMove, endIndex);
    builder.tellChange('arrangeupdate', { ...builder.recordOf(end), indexBeforeMove });
  });
  builder.listen(ul, 'mousedown.wiring touchstart.wiring', settings.handle, (event: JQuery.TriggeredEvent) =>
    builder.select($(event.currentTarget).closest('li:not(.is-disabled)')),
  );
  // The list view would take the click that follows for a deselection, and Alt with an arrow for a move of the focus.
  builder.listen(ul, 'click.wiring', settings.handle, (event) => event.stopPropagation());
  builder.listen(ul, 'keydown.wiring', (event) => {
    if (event.altKey && event.isDefaultPrevented()) event.stopPropagation();
  });

  builder.listen(builder.listApi?.element ?? $(), 'selected.wiring', (_event, { elem }: { elem: JQuery }) => {
    builder.ask('selected', builder.getDataByNode(elem));
  });
  bindUpdated(builder);
}

export function bindUpdated(builder: ListBuilder): void {
  builder.off('.change');
  builder.on(builder.updatedEventsStr.replace(/\S+/g, '$&.change'), (_event, record: ItemEvent) => {
    builder.ask('updated', record);
  });
}
