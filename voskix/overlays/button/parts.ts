// What stands inside a button: its label, its icon and the arrow of a menu.
import $ from 'jquery';
import { createIconElement } from '../../core/icons';
import { plainText, stripTags } from '../../core/sanitize';
import { nodesExcept } from '../nodesExcept';
import type { Button } from './Button';

/**
 * A span from the markup counts as the label too, and drawLabel then writes into it instead of
 * adding one.
 */
const labelOf = ({ element }: Button): JQuery =>
  element.find('span').not('.hitbox-area, .notification-badge-container, .notification-dot').first();

export function drawLabel(button: Button): void {
  const { element } = button;
  const { text, audible, type } = button.settings;
  if (!text) return;
  if (!labelOf(button).length) {
    // The old content is detached, not removed, so it keeps its jQuery data and handlers until the
    // undo step puts it back. A badge stays in place.
    const replaced = nodesExcept(element, '.notification-badge-container').detach();
    button.undo(() => void element.prepend(replaced));
    const isUnseen = !!audible || type === 'btn-icon' || type === 'btn-actions';
    button.own($('<span>').toggleClass('audible', isUnseen).appendTo(element));
  }
  labelOf(button).text(plainText(text));
}

/** The icon that the button's type shows in its present state. */
export function stateIcon({ settings, pressed }: Button): string | undefined {
  const icons: Readonly<Record<string, string | null>> = {
    'btn-toggle': pressed ? settings.toggleOnIcon : settings.toggleOffIcon,
    'icon-favorite': pressed ? 'icon-star-filled' : 'icon-star-outlined',
    'btn-actions': 'icon-more',
  };
  // A toggle icon that is null and a type that is not listed both give undefined.
  return icons[settings.type] ?? undefined;
}

export function drawIcon(button: Button): void {
  const { element, icon, settings } = button;
  // A switched button puts the icon of its state before settings.icon; for others settings.icon
  // comes first. So "btn-actions" shows "icon-more" only when no icon is given. A toggle with just
  // one of its two icons does not count as switched.
  const isSwitched = settings.type === 'icon-favorite' || (settings.toggleOnIcon && settings.toggleOffIcon);
  const name = stripTags((isSwitched && stateIcon(button)) || settings.icon || stateIcon(button));
  if (!name) return;
  if (!icon.length) button.own(createIconElement(name).prependTo(element));
  else if (!isSwitched && element.closest('.card, .widget').length) icon.prependTo(element);
  else icon.changeIcon(name);
}

export function drawMenuArrow(button: Button): void {
  const { element } = button;
  if (!element.is('.btn-menu:not(.btn-icon, .btn-actions)')) return;
  const last = element.children('svg.icon').last();
  // A dropdown icon that already stands last serves as the arrow, so a second one is not drawn.
  const arrow =
    last.getIconName() === 'dropdown' ? last : button.own(createIconElement('dropdown').appendTo(element));
  button.setClass(arrow, 'icon-dropdown');
  if (button.settings.hideMenuArrow) {
    arrow.detach();
    // Only an arrow from the markup needs putting back; one made here is owned by the button.
    if (arrow === last) button.undo(() => void element.append(arrow));
  }
  if (!button.settings.replaceText) return;
  button.on('selected.content', (_event, item?: JQuery) => {
    // A toolbar's item reports by the same event, with itself in place of an entry.
    const text = item?.jquery && item.text().trim();
    if (!text) return;
    labelOf(button).text(text);
    // Keeps the choice through a redraw. An empty text stays empty, so drawLabel goes on leaving
    // the markup's label alone.
    if (button.settings.text) button.settings.text = text;
  });
}
