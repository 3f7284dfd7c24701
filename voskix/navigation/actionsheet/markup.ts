// The root with its overlay, the sheet and the tray.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIconElement } from '../../core/icons';
import { sanitizeHTML } from '../../core/sanitize';
import { translate } from '../../locale/translate';
import '../../overlays/button/Button';
import { breakpoints } from '../../page/breakpoints';
import type { ActionSheet } from './ActionSheet';
import type { SheetAction } from './settings';

/**
 * Shared by all sheets, as `claimPage` finds another sheet's root by it.
 */
export const ROOT_ELEM_ID = 'jov-actionsheet-root';
/** How far the raised tray reaches behind the sheet. */
const TRAY_OVERLAP_PX = 40;

/** The icon and the text of an action, for its button and for its link in the menu. */
export const actionContent = ({ icon, text }: SheetAction): JQuery[] => [
  icon ? createIconElement(icon) : $(),
  $('<span class="jov-action-text">').text(text),
];

/**
 * An icon button without text or label still gets a name, from the translation.
 */
const nameOf = (trigger: JQuery): string =>
  trigger.attr('aria-label') || trigger.text().trim() || translate('MoreActions');

/**
 * Puts this sheet's root into the page, in place of another sheet's. The other one keeps its root, and takes the
 * place back when it opens.
 */
export function claimPage({ rootElem }: ActionSheet): void {
  // A root that is already in the page stays. Without this check the lookup by id would find and
  // remove the sheet's own root.
  if (!rootElem || rootElem.isConnected) return;
  document.getElementById(ROOT_ELEM_ID)?.remove();
  document.body.append(rootElem);
}

/** Hides the root from screen readers while it shows nothing. */
export function showRootState(self: ActionSheet): void {
  const root = $(self.rootElem ?? []);
  // A tray can be used while the sheet is closed, so its presence keeps the root exposed. Null
  // removes the attribute.
  root.attr('aria-hidden', root.hasClass('engaged') || self.trayBtn ? null : 'true');
}

export function renderRootElems(this: ActionSheet): void {
  [this.overlayElem] = $('<div class="overlay" aria-hidden="true" hidden>');
  [this.rootElem] = $('<div class="jov-actionsheet-container">')
    .attr('id', ROOT_ELEM_ID)
    .append(this.overlayElem ?? []);
  // Building a sheet already takes the place in the page, before it is ever opened.
  claimPage(this);
}

/**
 * May run again on a built sheet: the trigger is marked anew, but the root, the button control and
 * the sheet are not made twice. After `teardown` just the sheet and tray are missing, and they are
 * added to the old root.
 */
export function render(this: ActionSheet): void {
  const { element, settings } = this;
  if (!this.rootElem) this.renderRootElems();
  this.setClass(element, 'jov-actionsheet-trigger');
  this.mark(element, 'trigger');
  if (element.is('button, [class*="btn"]') && !controlOf(element, 'button'))
    this.childControl(element, 'button');
  if (this.actionSheetElem) return;

  const sheet = $('<div class="jov-actionsheet" role="dialog">')
    .attr('aria-label', nameOf(element))
    .toggleClass(
      'has-icons',
      settings.actions.some(({ icon }) => icon),
    );
  this.mark(sheet, 'sheet');
  // Actions go in first and in the order of the settings; `actionElems` and the menu's
  // `data-index` rely on that.
  for (const [index, action] of settings.actions.entries()) {
    const button = $('<button type="button" class="btn-tertiary jov-action">').attr('data-index', index);
    this.mark(button.append(actionContent(action)).appendTo(sheet), `action-${index}`);
  }
  if (settings.showCancelButton)
    sheet.append(
      '<div class="separator"></div>',
      $('<button type="button" class="btn-secondary btn-cancel jov-action">').append(
        $('<span>').text(translate('Cancel')),
      ),
    );
  // The sheet is owned by the control, unlike the root around it, which has to outlive `teardown`.
  [this.actionSheetElem] = this.own(sheet.appendTo(this.rootElem ?? []));
  for (const button of sheet.children('button')) this.childControl(button, 'button');
  if (settings.tray) this.renderTrayElement();
  // Comes after the tray, whose button decides whether the root is hidden.
  showRootState(this);
}

export function renderTrayElement(this: ActionSheet): void {
  const { text, icon, backgroundColor } = this.settings.trayOpts;
  const picture = icon ? createIconElement(icon) : $();
  const words = $('<span class="jov-actionsheet-tray-btn-text">').html(sanitizeHTML(text));
  // The text is optional, so a tray with an icon alone takes the trigger's name as its label. The
  // check reads the cleaned markup's text, so tags without words count as empty.
  const button = $('<button type="button" class="jov-actionsheet-tray-btn" aria-haspopup="dialog">')
    .attr('aria-label', words.text().trim() ? null : nameOf(this.element))
    .append(picture, words);
  const tray = $('<div class="jov-actionsheet-tray-container">').addClass(backgroundColor).append(button);
  // Placed right behind the overlay, which puts it before the sheet in the root.
  [this.trayContainer] = this.own(tray.insertAfter(this.overlayElem ?? []));
  [this.trayBtn] = button;
  [this.trayIconElem] = picture;
  [this.trayTextElem] = words;
  this.trayBreakpoint();
}

/**
 * Goes by this fixed breakpoint, whatever `settings.breakpoint` says. The tray keeps its place in
 * the page and is only made invisible.
 */
export function trayBreakpoint(this: ActionSheet): void {
  $(this.trayContainer ?? []).css(
    'visibility',
    breakpoints.isAbove('phone-to-tablet') ? 'hidden' : 'visible',
  );
}

/**
 * Lifts the tray by the sheet's height less the overlap: a sheet of 200 px gives
 * `translateY(-160px)`.
 */
export function trayTransform(this: ActionSheet): void {
  const rise = (this.actionSheetElem?.offsetHeight ?? 0) - TRAY_OVERLAP_PX;
  $(this.trayContainer ?? []).css('transform', `translateY(${-rise}px)`);
}
