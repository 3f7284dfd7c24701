// The toolbar above the view that is shown. It is drawn anew with each switch, and its handlers go with its markup.
import $ from 'jquery';
import { type AutomationAttributes, attributeValues } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { ColorPicker } from '../../fields/colorpicker/ColorPicker';
import { Locale } from '../../locale/Locale';
import { Toolbar } from '../../navigation/toolbar/Toolbar';
import { ToolbarFlex } from '../../navigation/toolbarflex/ToolbarFlex';
import type { ToolbarFlexItem } from '../../navigation/toolbarflexitem/ToolbarFlexItem';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { Editor } from '../Editor';
import { FontPicker, type FontPickerStyle } from '../fontpicker/FontPicker';
import { withoutExcluded } from '../prepare';
import { focusAt } from '../selection';
import { setActive } from './buttonStates';
import { buttonOf, buttonsOf } from './buttons';

const COLOR_BUTTONS = '.colorpicker-editor-button';
const menuSettings = () => ({ offset: { y: 0 }, showArrow: false });

export function setExcludedButtons(this: Editor): string[] {
  const view = this.sourceViewActive() ? 'source' : 'editor';
  return withoutExcluded(this.settings.buttons[view], this.settings.excludeButtons?.[view]);
}

/** The automation attributes for a child control: each value with a suffix. */
export function getAutomationAttributes(this: Editor, suffix?: string): AutomationAttributes {
  const { attributes } = this.settings;
  if (!attributes || !suffix || typeof suffix !== 'string') return attributes;
  const list = Object.entries(attributeValues(this, attributes)).map(([name, value]) => ({
    name,
    value: value + suffix,
  }));
  return Array.isArray(attributes) ? list : (list[0] ?? null);
}

function drawToolbar(editor: Editor): JQuery {
  const { element, sourceView, settings } = editor;
  const isFlex = settings.useFlexToolbar;
  const buttons = editor.setExcludedButtons().map((name) => editor.buttonTemplate(name) ?? '');
  const toolbar = $(`<div class="${isFlex ? 'flex-toolbar' : 'toolbar'} editor-toolbar formatter-toolbar">`)
    .attr({ 'data-init': 'false', id: `editor-toolbar-${editor.id}` })
    .append(`<div class="${isFlex ? 'toolbar-section ' : ''}buttonset">${buttons.join('')}</div>`);
  if (isFlex) {
    const more = $('<button type="button" class="btn-actions btn-editor">').html(createIcon('more'));
    toolbar.append(
      $('<div class="toolbar-section more">').append(more.attr('aria-label', Locale.translate('More'))),
    );
  }
  const attributes = editor.getAutomationAttributes('-editor-toolbar');
  if (attributes) toolbar.attr('data-options', JSON.stringify({ attributes }));
  const dirtyMark = element.siblings('.icon-dirty').first();
  return toolbar.insertBefore(
    dirtyMark.length ? dirtyMark : (editor.sourceViewActive() && sourceView) || element,
  );
}

function addFontPicker(editor: Editor, button: JQuery): void {
  const settings = { ...editor.settings.fontpickerSettings };
  const attributes = editor.getAutomationAttributes('-editor-fontpicker');
  if (attributes) settings.popupmenuSettings = { ...settings.popupmenuSettings, attributes };
  new FontPicker(button[0], settings);
  new Tooltip(button, { placementOpts: { x: 40 } });
  editor.fontPickerElem = button;
}

/** Centres a list of colours whose button has moved into the more menu, and so is no place to hang it on. */
function centreIfOverflowed(editor: Editor, menu: JQuery): void {
  if (!editor.toolbar?.find(COLOR_BUTTONS).is((_index, button) => isBtnOverflowedItem($(button)))) return;
  const wrapper = menu.parent('.popupmenu-wrapper');
  wrapper.one('afterplace.editor', (_event, placed?: { width?: number; container?: JQuery }) => {
    const roomPx = $(placed?.container ?? document.body).outerWidth() ?? -1;
    const leftPx = (roomPx - (wrapper.outerWidth() ?? -1)) / 2;
    if (!placed?.width && leftPx > -1) wrapper.css('left', leftPx);
  });
}

export function createToolbar(this: Editor): Editor {
  if (this.toolbar) return this;
  const toolbar = drawToolbar(this);
  this.toolbar = toolbar;
  const fontButton = buttonOf(this, 'fontStyle');
  if (fontButton.length) addFontPicker(this, fontButton);
  for (const button of toolbar.find(COLOR_BUTTONS)) {
    new ColorPicker(button, { placeIn: 'editor', popupmenuSettings: menuSettings() });
    $(button).on('beforeopen.editor', (_event, menu: JQuery) => centreIfOverflowed(this, menu));
  }
  drawEnabled(this);
  this.hideToolbarActions();
  const settings = { moreMenuSettings: menuSettings() };
  if (this.settings.useFlexToolbar) new ToolbarFlex(toolbar[0], settings);
  else new Toolbar(toolbar, settings);
  for (const button of toolbar.find('button[title]')) new Tooltip(button);
  return this;
}

/** Disables the buttons that cannot act: all in an editor that is not editable, all but one in the source view. */
export function drawEnabled(editor: Editor): void {
  for (const button of buttonsOf(editor)) {
    const fitsView = !editor.sourceViewActive() || button.dataset.action === 'visual';
    $(button).prop('disabled', !fitsView || !editor.isEditable());
  }
  editor.toolbar?.triggerHandler('recalculate-buttons');
}

/** Runs the action of a button on the selection. */
export function press(editor: Editor, button: JQuery): void {
  const action = button.attr('data-action');
  // The font picker's button only opens its menu, which must keep the focus. Its entry in the more menu gets no click.
  if (action === 'fontStyle' && isBtnOverflowedItem(button)) controlOf(button, 'popupmenu')?.open();
  if (!action || action === 'fontStyle' || !editor.isEditable()) return;
  focusAt(editor);
  editor.checkSelection();
  if (!editor.sourceViewActive()) setActive(button, !button.hasClass('is-active'));
  editor.execAction(action);
}

/** Leaves the focus where an action has put it. The classic toolbar takes it when its more menu closes. */
function keepFocusFromMoreButton(editor: Editor): void {
  const focused = document.activeElement;
  editor.after(0, () => {
    if (!editor.toolbar?.find('.btn-actions').is(':focus')) return;
    if (editor.element.is(focused ?? [])) focusAt(editor);
    else if (focused instanceof HTMLElement) focused.focus();
  });
}

export function bindButtons(this: Editor): Editor {
  const { toolbar = $(), fontPickerElem } = this;
  const handle = (event: JQuery.TriggeredEvent, button: JQuery): void => {
    if (button.hasClass('btn-actions')) return;
    event.preventDefault();
    press(this, button);
    if (!this.settings.useFlexToolbar) keepFocusFromMoreButton(this);
    if (button.hasClass('longpress-target')) event.stopPropagation();
  };
  toolbar.off('.editor');
  // Both kinds of toolbar tell of a click and of a choice in their more menu by "selected".
  toolbar.on('selected.editor', (event, item?: ToolbarFlexItem | JQuery) => {
    if (!item) return;
    const [button, anchor] = 'jquery' in item ? [item] : [item.element, item.selectedAnchor];
    // A colour button also reports the swatch that was chosen, which is no new press.
    const isSwatch = !!anchor && 'jquery' in anchor && anchor.is('[data-value]');
    if (button.is('button') && !isSwatch) handle(event, button);
  });
  fontPickerElem?.off('font-selected.editor').on('font-selected.editor', (_event, style: FontPickerStyle) => {
    focusAt(this);
    this.execFormatBlock(style.tagName);
    this.checkSelection();
    // The closing menu hands the focus to its button.
    this.after(0, () => focusAt(this));
  });
  return this;
}

export const isBtnOverflowedItem = (button: JQuery): boolean =>
  controlOf(button, 'toolbarflexitem')?.overflowed ?? button.hasClass('is-overflowed');

export function removeToolbar(editor: Editor): void {
  const { toolbar } = editor;
  if (!toolbar) return;
  editor.linkPreview?.destroy();
  const buttons = toolbar.off('.editor').find('button').off('.editor');
  (controlOf(toolbar, 'toolbarflex') ?? controlOf(toolbar, 'toolbar'))?.destroy();
  for (const button of buttons)
    for (const name of ['tooltip', 'fontpicker', 'colorpicker', 'button'] as const)
      controlOf(button, name)?.destroy();
  toolbar.remove();
  editor.toolbar = editor.fontPickerElem = editor.linkPreview = undefined;
}

export function switchToolbars(this: Editor): void {
  removeToolbar(this);
  this.createToolbar().bindButtons();
}
