// The toolbar that opens over a list while rows are selected. It shows five buttons at most.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isHiddenByPage } from '../../core/hiddenByPage';
import { mirrorOf, originalOf, repeatChoice } from '../toolbar/mirrors';
import { buildMoreMenu, findMoreButton, itemsOf } from '../toolbar/moreMenu';
import { reachesEdge, watchRoom } from '../toolbar/room';
import type { ToolbarFlex } from './ToolbarFlex';

const MOST_BUTTONS = 5;

export function buildContextual(bar: ToolbarFlex): void {
  bar.more = findMoreButton(bar, 'toolbar-section more');
  bar.buttonset = $(bar.buttonsets);
  bar.buttonsetItems = itemsOf(bar.buttonset);
  bar.toolBarItems = bar.buttonsetItems.add(bar.more);
  buildMoreMenu(bar, bar.uniqueId);

  bar.listen(
    bar.more,
    'selected',
    (_event, anchor?: JQuery) => void (anchor?.jquery && pressOriginal(bar, anchor)),
  );
  bar.listen(bar.more, 'beforeopen.buttonset', () => bar.renderButtonSet());
  bar.on('recalculate-buttonset recalculate-buttons', () => bar.renderButtonSet());
  watchRoom(bar, bar.element, () => bar.renderButtonSet());
  bar.renderButtonSet();
}

/** Does with a button, or an entry of a menu button, what was done with its entry in the more menu. */
function pressOriginal(bar: ToolbarFlex, anchor: JQuery): void {
  const original = originalOf(anchor);
  if (!original.is('a')) original[0]?.click();
  else {
    const [trigger, state] = repeatChoice(original);
    trigger.triggerHandler('selected', [original, state] as JQuery.PlainObject[]);
  }
  bar.keepTabStop();
}

export function renderButtonSet(this: ToolbarFlex): void {
  if (!this.isContextual) return;
  const buttons = this.toolBarItems.not('.btn-actions');
  const mirrors = [...buttons].flatMap((button) => mirrorOf($(button)).parent().get());
  const focus = document.activeElement;
  const measure = (hasMoreButton: boolean): JQuery => {
    const section = this.more.parent();
    this.setStyle(section.not(this.buttonset), { display: hasMoreButton ? 'inline-block' : 'none' });
    this.setStyle(section.siblings('.buttonset'), { width: `calc(55% - ${hasMoreButton ? 41 : 1}px)` });
    this.setClass(buttons, 'is-overflowed', false);
    const shown = buttons.filter((_index, button) => !isHiddenByPage($(button)));
    this.setClass(shown.slice(MOST_BUTTONS), 'is-overflowed');
    // A toolbar that is still closed has no measures.
    const measured = shown.slice(0, MOST_BUTTONS).filter('button:visible');
    return shown
      .slice(MOST_BUTTONS)
      .add(measured.filter((_index, each) => reachesEdge($(each), $(each).parent())));
  };
  const hasOwnEntries =
    this.moreMenu.children('li').not(mirrors).length > 0 || !!this.settings.beforeMoreMenuOpen;
  const away = hasOwnEntries || measure(false).length ? measure(true) : $();
  this.setClass(away, 'is-overflowed');
  for (const button of buttons) mirrorOf($(button)).parent().toggleClass('hidden', !away.is(button));
  // A more button of the markup is an item too, which the arrow keys must pass over while it is away.
  const moreItem = controlOf(this.more, 'toolbarflexitem');
  if (moreItem) moreItem.trueHasNoOverflowedItems = !hasOwnEntries && !away.length;
  this.keepTabStop(focus);
}
