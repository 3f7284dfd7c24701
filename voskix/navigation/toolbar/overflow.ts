// Which buttons stand in the bar, and which in the more menu.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { FIELDS } from '../../core/focus';
import { isHiddenByPage, labelsOf } from '../../core/hiddenByPage';
import { keepTabStop } from './keys';
import { mirrorOf } from './mirrors';
import { reachesEdge } from './room';
import type { ContainerWidths } from './sizes';
import type { Toolbar } from './Toolbar';

export interface SortedButtons {
  visible: JQuery[];
  hidden: JQuery[];
}

export function handleResize(this: Toolbar, widths?: ContainerWidths | null): void {
  const layOut = (): void => {
    for (const button of this.getButtonsetButtons()) this.setClass(button, 'is-overflowed', false);
    if (this.settings.resizeContainers) this.sizeContainers(widths?.title, widths?.buttonset);
    if (this.isHidden) return;
    this.adjustMenuItemVisibility();
    this.toggleMoreMenu();
  };
  const hadFocus = this.items.is(document.activeElement ?? []);
  // The first try is without the more button: it takes room itself, and would keep out a button that fits.
  if (!this.isHidden && !this.moreButtonIsDisabled()) this.setClass(this.element, 'has-more-button', false);
  layOut();
  if (this.moreButtonIsVisible()) layOut();
  keepTabStop(this, hadFocus);
}

export function getButtonsetButtons(this: Toolbar): JQuery[] {
  return (
    [...this.buttonsetItems.not('.searchfield')]
      .map((each) => $(each))
      // Without an entry in the menu, a button that left the bar would be gone.
      .filter((each) => mirrorOf(each).closest('ul').length)
  );
}

export function getVisibleButtons(this: Toolbar, given?: readonly JQuery[] | null): SortedButtons {
  const buttons = given ?? this.getButtonsetButtons();
  for (const button of buttons) this.setClass(button.add(labelsOf(button)), 'is-overflowed', false);
  const hidden = buttons.filter((button) => this.isItemOverflowed(button));
  return { visible: buttons.filter((button) => !hidden.includes(button)), hidden };
}

export function isItemOverflowed(this: Toolbar, item?: JQuery | null): boolean {
  if (this.moreButtonIsDisabled()) return false;
  if (!item?.length) return true;
  const labels = labelsOf(item);
  // An entry in the menu could only press a field that somebody types in.
  if (isHiddenByPage(item) || (item.is(FIELDS) && !labels.length)) return false;
  const limit = this.settings.maxVisibleButtons - Number(this.moreButtonIsVisible());
  const offered = this.buttonsetItems.filter((_index, each) => !isHiddenByPage($(each)));
  if (this.title.length && offered.index(item) >= limit) return true;
  this.buttonset.scrollTop(0);
  if (item.is('.btn-actions')) return true;
  return (
    item.css('display') === 'none' ||
    reachesEdge(labels.length ? labels : item, item.is('.title > *') ? this.element : this.buttonset)
  );
}

export function adjustMenuItemVisibility(this: Toolbar, given?: SortedButtons | null): void {
  const { visible, hidden } = given ?? this.getVisibleButtons();
  for (const button of [...visible, ...hidden]) {
    const isOverflowed = hidden.includes(button);
    this.setClass(button.add(labelsOf(button)), 'is-overflowed', isOverflowed);
    mirrorOf(button).parent().toggleClass('hidden', !isOverflowed);
  }
  const icons = this.moreMenu.children('li:not(.hidden)').children('a').children('.icon:not(.icon-dropdown)');
  this.setClass(this.moreMenu, 'has-icons', icons.length > 0);
}

/** Shows the more button while its menu has something to offer. */
export function toggleMoreMenu(this: Toolbar, force = false): void {
  if (this.moreButtonIsDisabled()) return;
  const { more, moreMenu } = this;
  const menu = controlOf(more, 'popupmenu');
  const isShown = force || moreMenu.children('li').is(':not(.separator, .hidden)');
  const hadFocus = !!menu?.isFocused;
  this.setClass(this.element, 'has-more-button', isShown);
  if (isShown) return;
  menu?.close();
  if (hadFocus) this.getLastVisibleButton()[0]?.focus();
}
