// Finds the parts of a toolbar, makes those that are missing, and starts the controls among them.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { raise } from '../../core/raise';
import { parseSettings } from '../../core/settings';
import '../../fields/searchfield/SearchField';
import { Locale } from '../../locale/Locale';
import '../../overlays/button/Button';
import '../../overlays/tooltip/Tooltip';
import { buildMoreMenu, findMoreButton, itemsOf } from './moreMenu';
import type { Toolbar } from './Toolbar';

/**
 * The order of steps matters. The title is found first because a missing button set is placed
 * after it, the more button before the items because it is one of them, and the menu is built
 * last, once the items and their controls exist.
 */
export function buildParts(bar: Toolbar): void {
  const { element, settings } = bar;
  bar.setAttr(element, { role: 'toolbar' });
  bar.setClass(element, 'do-resize', settings.resizeContainers && !bar.isHidden);
  bar.setClass(element, 'right-aligned', settings.rightAligned);
  bar.mark(element);
  bar.title = element.children('.title');
  bar.buildAriaLabel();
  // An id other than 0 survives a rebuild; 0 counts as empty and is looked up again.
  bar.id ||= $('.toolbar, .formatter-toolbar').index(element);
  buildTitle(bar);

  bar.buttonset = element.children('.buttonset');
  if (!bar.buttonset.length) {
    bar.buttonset = $('<div class="buttonset">').prependTo(element);
    // Without a title this does nothing, and the set stays the first child.
    bar.title.last().after(bar.buttonset);
    // The page may have filled it meanwhile.
    const made = bar.buttonset;
    bar.undo(() => void made.filter(':empty').remove());
  }
  bar.more = findMoreButton(bar, 'more');
  bar.buttonsetItems = itemsOf(bar.buttonset);
  // The Set drops a more button that already stands in the button set, which would otherwise be
  // started twice.
  bar.items = $([...new Set([...bar.buttonsetItems, ...bar.title.children('button'), ...bar.more])]);
  startButtons(bar);
  if (!settings.noSearchfieldReinvoke) startSearchFields(bar);
  buildMoreMenu(bar, bar.id);
}

function buildTitle(bar: Toolbar): void {
  const { title } = bar;
  bar.setClass(bar.element, 'has-title', title.length > 0);
  bar.cutoffTitle = false;
  if (!title.length) return;
  // Answers false while the title can be read whole, which cancels the event in jQuery.
  // sizeContainers() keeps the flag up to date.
  bar.listen(title, 'beforeshow', () => bar.cutoffTitle);
  // text() returns markup characters unescaped, so they are escaped again before they serve as
  // HTML.
  bar.childControl(title, 'tooltip', { content: () => escapeHTML(title.text().trim()) });
}

function startButtons(bar: Toolbar): void {
  for (const [index, button] of bar.items
    .filter('button, input[type="button"], [class^="btn"]')
    .get()
    .entries()) {
    if (!controlOf(button, 'button')) bar.childControl(button, 'button');
    if (button.title && !controlOf(button, 'tooltip')) bar.childControl(button, 'tooltip');
    // Menu buttons are left unmarked but still counted: with a menu button third, the next button
    // is button-3.
    if (!button.matches('.btn-menu')) bar.mark(button, `button-${index}`);
  }
}

function startSearchFields(bar: Toolbar): void {
  for (const field of bar.items.filter('.searchfield')) {
    if (!controlOf(field, 'searchfield')) $(field).searchfield(parseSettings(field));
    bar.mark(field, 'searchfield');
  }
}

export function reanimateSearchFields(bar: Toolbar): void {
  raise(bar.buttonset.find('.searchfield-wrapper, .toolbar-searchfield-wrapper'), 'reanimate');
  bar.setAttr(bar.buttonset.find('.toolbar-searchfield-wrapper .searchfield'), { tabindex: 0 });
}

/** Names a toolbar that has no name: after the page's header, its title, the label before it, or its id. */
export function buildAriaLabel(this: Toolbar): void {
  const { element } = this;
  // A name that is already there wins over every source below.
  if (element.attr('aria-label')) return;
  const sources = [
    element.closest('.header').length ? $('header.header h1') : $(),
    element.children('div.title'),
    element.prev('label'),
    element.prev('.label'),
  ];
  // Blank sources are passed over, so an empty title does not hide a label before the bar.
  const found = sources.map((each) => each.text()).find((text) => text.trim());
  const name = found ?? `${element.attr('id') ?? ''} ${Locale.translate('Toolbar')}`;
  this.setAttr(element, { 'aria-label': name.replace(/\s+/g, ' ').trim() });
}
