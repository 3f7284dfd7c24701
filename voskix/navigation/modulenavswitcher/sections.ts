// The markup that a switcher makes where the page has none.
import $ from 'jquery';
import { createIcon } from '../../core/icons';
import { freeId } from '../../core/uniqueId';
import { translate } from '../../locale/translate';

export interface Role {
  value: string | number;
  text: string;
  icon?: string;
  /** The colour of the icon while the role is highlighted. */
  iconColor?: string;
}

export const SWITCHER_ICON_HTML = createIcon('service');

/**
 * Puts a text in single quotes for the value that `roleOption` writes. Quotes and backslashes
 * inside get a backslash, so that it's becomes 'it\'s' and does not end early.
 */
const quoted = (text: string): string => `'${text.replace(/['\\]/g, '\\$&')}'`;

export function moduleButtonSection(text: string): JQuery {
  const button = $('<button type="button" class="btn-icon btn-tertiary">')
    .attr('id', freeId('module-nav-homepage-btn'))
    .append(SWITCHER_ICON_HTML, $('<span>').text(text || translate('ModuleSwitch')));
  return $('<div class="module-nav-section module-btn">').append(button);
}

/**
 * The label and the select share one fresh id, which ties them together even with several
 * switchers on a page.
 */
export function roleDropdownSection(label: string): JQuery {
  const id = freeId('module-nav-role-switcher');
  return $('<div class="module-nav-section role-dropdown">').append(
    $('<label class="label audible">')
      .attr('for', id)
      .text(label || 'Roles'),
    $('<select class="dropdown" name="module-nav-role-switcher">').attr({ id }),
  );
}

/**
 * The icon 'user' with the colour 'red' gives the data attribute {icon: 'user', colorOver: 'red'}.
 * A colour without an icon is dropped.
 */
export function roleOption({ value, text, icon, iconColor }: Role): HTMLOptionElement {
  const option = new Option(text, String(value));
  const color = iconColor ? `, colorOver: ${quoted(iconColor)}` : '';
  if (icon) option.dataset.icon = `{icon: ${quoted(icon)}${color}}`;
  return option;
}
