// Finds a menu's list and makes it ready to open.
import $ from 'jquery';
import { attributeValues } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { getHiddenSize } from '../../core/measure';
import { uniqueId } from '../../core/uniqueId';
import { setExpanded } from '../aria';
import '../icon/Icon';
import { Mount } from './Mount';
import type { PopupMenu } from './PopupMenu';

/**
 * Takes the id as it stands, so characters such as "." or ":" need no escaping as in a selector.
 * An unknown id gives an empty set.
 */
const byId = (id: string): JQuery => $(document.getElementById(id) ?? []);

/**
 * A menu given in the settings wins over the trigger's attribute, whose "#" signs are dropped:
 * "#jobs" becomes "jobs".
 */
export function setup(this: PopupMenu): void {
  const { settings } = this;
  settings.menu ??= this.element.attr('data-popupmenu')?.replaceAll('#', '') || null;
  // Cleared once it is taken, so that a later build does not put it over a menu set since.
  if (settings.menuId) {
    settings.menu = this.id = settings.menuId;
    settings.menuId = null;
  }
  // An id once given stays over rebuilds. The count of wrappers is only a first guess: with two
  // wrappers and "popupmenu-3" taken, the id becomes "4".
  if (!this.id) {
    let number = document.getElementsByClassName('popupmenu-wrapper').length + 1;
    while (settings.menu !== '' && byId(`popupmenu-${number}`).length) number++;
    this.id = String(number);
  }
  this.predefinedItems = $((settings.predefined ?? []) as HTMLElement[]);
}

/**
 * A string is looked up as an id, and anything else that is given goes to jQuery. Without either,
 * the trigger's next sibling counts. The result holds one list at most, also when a wrapper was
 * found.
 */
function findList(menu: PopupMenu): JQuery {
  const given = menu.settings.menu;
  let found = menu.element.next('.popupmenu, .popupmenu-wrapper');
  if (typeof given === 'string') found = byId(given || menu.idString);
  else if (given) found = $(given);
  // A rebuilt menu keeps its list, also where something has come between the two.
  else if (!found.length && menu.menu.parent().length) found = menu.menu;
  return (found.is('.popupmenu-wrapper') ? found.children('.popupmenu') : found).first();
}

/** Leaves a copy of the list in the body, under the list's id. The result takes it away again. */
function duplicate(menu: PopupMenu, list: JQuery, id: string): (mount: Mount) => void {
  const trigger = menu.element.attr('id') ?? '';
  const copy = list.clone().attr('data-trigger', trigger).appendTo(document.body);
  // Runs once the mount exists, as both steps are noted there. Until then the list and its copy
  // bear the same id; renaming the list leaves it to the copy.
  return (mount) => {
    mount.setAttr(list, { 'data-trigger': trigger, id: `${id}-original` });
    mount.changes.push(() => void copy.filter((_index, each) => !Mount.isUsed(each)).remove());
  };
}

const ARROW_TRIGGERS =
  '.btn-menu, .btn-actions, .searchfield-category-button, .toolbar:not(.formatter-toolbar) *, .masthead *, ' +
  '[class*="more"] > *, [class*="btn-group"] > *';

function wantsArrow({ element, settings }: PopupMenu): boolean {
  // Null leaves the choice to where the trigger stands; any other value but true means no arrow.
  if (settings.showArrow !== null) return settings.showArrow === true;
  const isMore = element.is('.btn-icon') && element.find('use[href$="#icon-more"]').length > 0;
  return isMore || element.is(ARROW_TRIGGERS) || settings.menu === 'colorpicker-menu';
}

function dressWrapper(menu: PopupMenu, mount: Mount): void {
  const { element, wrapper, settings } = menu;
  if (typeof settings.cssClass === 'string') mount.setClass(wrapper, settings.cssClass);
  if (element.is('.masthead *') && !element.is('.search-results .masthead *'))
    mount.setClass(wrapper, 'inverse');
  if (wantsArrow(menu) && !wrapper.children('.arrow').length) {
    mount.own($('<div class="arrow">').appendTo(wrapper));
    mount.setClass(wrapper, 'bottom');
  }
  // Placing writes these, and the wrapper may be the page's.
  const style = wrapper.attr('style') ?? null;
  // The style is read before the position below is written. Where there was none, null makes
  // `attr` remove the attribute again.
  mount.changes.push(() => void wrapper.attr('style', style).removeClass('top left right bottom'));
  // Looks at inline styles only. "hidden" counts as clipping, and so does a pair such as "hidden
  // auto"; one clipping ancestor is enough to leave the position alone.
  const clips = ({ style }: HTMLElement): boolean => !/^(?:|auto|visible|scroll)$/.test(style.overflow);
  if (!wrapper.parents().get().some(clips)) wrapper.css('position', 'absolute');
}

export function addMarkup(this: PopupMenu): void {
  // Teardown clears the mount, which lets the next build pass here.
  if (this.mount) return;
  const { element, settings } = this;
  const list = findList(this);
  const [first] = list;
  this.menu = list;
  // Without a list there is no mount, and the methods that write through it do nothing.
  if (!first) return;

  const isMoved = settings.attachToBody && !list.parent().is('body, .popupmenu-wrapper');
  const isCopied = isMoved && settings.duplicateMenu && typeof settings.menu === 'string';
  // Copied before the mount joins, so the copy has none of the roles and classes written below.
  const finishCopy = isCopied ? duplicate(this, list, String(settings.menu)) : undefined;
  // Read while the list still stands at its old place.
  if (isMoved) this.originalParent = list.prev();
  const mount = Mount.join(first, element, settings.attachToBody);
  this.mount = mount;
  this.wrapper = mount.wrapper;
  this.preExistingWrapper = mount.preExistingWrapper;
  finishCopy?.(mount);

  this.mark(element, 'trigger');
  mount.setAttr(list, attributeValues(this, settings.attributes, 'menu'));
  if (!first.id) mount.setAttr(list, { id: byId(this.idString).length ? uniqueId(list) : this.idString });
  mount.setClass(list, 'popupmenu');
  mount.setClass(list, 'hidden', false);
  mount.setClass(list, 'popupmenu-short', element.is('.field-short *'));
  list.data('trigger', element);
  dressWrapper(this, mount);
  for (const icon of this.wrapper.find('svg')) if (!controlOf(icon, 'icon')) this.childControl(icon, 'icon');

  // Comes after the list has got its id, which `aria-controls` reads.
  this.setAttr(element, {
    id: element.attr('id') ? undefined : uniqueId(element, 'popupmenu', 'trigger'),
    'aria-haspopup': settings.ariaListbox ? 'listbox' : 'true',
    'aria-controls': first.id,
  });
  setExpanded(this, element, false);
  this.markupItems();
  // Measured last, since `markupItems` adds submenu arrows and classes that can change the width.
  // Fractions are cut: 183.7 gives "183px".
  if (settings.stretchToWidestMenuItem)
    this.setStyle(element, { width: `${Math.trunc(this.getMaxMenuWidth())}px` });
}

/** The width of the widest item, also while the list or what it stands in is hidden. */
export function getMaxMenuWidth(this: PopupMenu): number {
  return getHiddenSize(this.menu).width;
}
