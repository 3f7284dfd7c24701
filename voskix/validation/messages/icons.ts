// The icons that stand at the end of a field.
import { createIconElement } from '../../core/icons';
import { containerOf, getField } from '../fields';
import { typeOf } from '../Validation';
import { classOf } from './store';

const TEXT_FONT = '14px arial';
/** The room that an icon takes at the end of its field. */
const ICON_ROOM = 35;
/** What an icon goes before, where the field's parent has exactly one. */
const NEIGHBOURS = ['.btn-actions', '.data-description', '.field-info'];

const iconOf = (type: string, icon = type): JQuery =>
  createIconElement({ icon, classes: `icon-${type} validation-icon` });

/** The icon of that type that a field has. */
export const findIcon = (field: JQuery, type: string): JQuery =>
  containerOf(field).add(field.parent()).find(`svg.validation-icon.icon-${type}`).first();

/** Marks a field, and gives its icon of that type. */
export function showIcon(field: JQuery, typeName?: string): JQuery {
  const { type, icon: name } = typeOf(typeName);
  getField(field).addClass(classOf(typeName));
  const existing = findIcon(field, type);
  if (existing.length) return existing;
  findIcon(field, 'success').remove();

  const icon = iconOf(type, name);
  const parent = field.parent();
  const isEditor = parent.is('.editor-container');
  if (isEditor) parent.addClass('is-error');
  const neighbour = NEIGHBOURS.slice(Number(isEditor))
    .map((selector) => parent.find(selector))
    .find((found) => found.length === 1);
  const wrapper = getField(field).parent('.dropdown-wrapper');
  if (neighbour) return icon.insertBefore(neighbour);
  if (field.is('textarea')) return icon.insertAfter(field);
  return icon.appendTo(wrapper.length ? wrapper : parent);
}

export function addPositive(field: JQuery): void {
  const parent = field.parent('.field, .field-short');
  if (!parent.find('.icon-success').length) parent.append(iconOf('success'));
}
export function removePositive(field: JQuery): void {
  field.parent().children('.icon-success').remove();
}

let canvas: HTMLCanvasElement | undefined;

export function calculateTextWidth(text: string, font = TEXT_FONT): number {
  canvas ??= document.createElement('canvas');
  const context = canvas.getContext('2d');
  return context ? Object.assign(context, { font }).measureText(text).width : 0;
}

/** Fades the error icon when the text has grown under it. */
export function setErrorIconOpacity(field: JQuery): void {
  const icon = findIcon(field, 'error');
  if (!icon.length || !field.is('input:text[data-error-type="tooltip"]')) return;
  const text = String(field.val());
  icon.toggleClass(
    'lower-opacity',
    !!text && calculateTextWidth(text) > (field.outerWidth() ?? 0) - ICON_ROOM,
  );
}
