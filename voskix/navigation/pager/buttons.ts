// The buttons with an arrow or a number, and the state of the bar.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import { Button } from '../../overlays/button/Button';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { Pager } from './Pager';
import { STEPS, type Step } from './settings';
import { type PagingInfo, pageWindow, shownPage } from './state';

const BUTTON_WIDTH_PX = 40;
const PAGE_SIZE_WIDTH_PX = 190;

export const readsTrue = (value: unknown): boolean => String(value).toLowerCase() === 'true';

/**
 * The label is translated and escaped, but the sign goes in as markup, so callers pass an icon or
 * a page number.
 */
const item = (name: string, label: string, sign: string): JQuery =>
  $(
    `<li class="${name}"><button type="button" class="btn-icon"><span class="audible">${escapeHTML(translate(label))} </span>${sign}</button></li>`,
  );

function numberItem(page: number, isActive: boolean): JQuery {
  const number = item('pager-no', isActive ? 'PageOn' : 'Page', String(page)).toggleClass(
    'selected',
    isActive,
  );
  // turnPage reads its target from data-page. The active number is marked by aria attributes, not
  // by the disabled property, so it can still take the focus.
  number
    .children()
    .attr({ 'data-page': page, ...(isActive && { 'aria-disabled': 'true', 'aria-current': 'page' }) });
  return number;
}

/** How many numbered buttons fit into the bar. */
function slotsOf({ pagerBar, settings }: Pager): number {
  // A width of 600 with the page size menu leaves 410, room for 10 buttons; each pair of arrows
  // costs one slot, which gives 8. At a width of 0 the same sum is -7, from which pageWindow makes
  // an empty list.
  const width = (pagerBar.width() ?? 0) - (settings.showPageSizeSelector ? PAGE_SIZE_WIDTH_PX : 0);
  const steps = settings.showPreviousButton || settings.showNextButton;
  const ends = settings.showFirstButton || settings.showLastButton;
  return Math.floor(width / BUTTON_WIDTH_PX) - Number(steps) - Number(ends);
}

/** All that the bar's controls are drawn from. Most turns of a page leave it as it is, and then they stay. */
function lookOf({ settings, showSmallPageSizeSelector }: Pager, ...shown: unknown[]): string {
  // typeof null is 'object' too, so a setting that holds null drops out along with callbacks and
  // rows. The page sizes are an array and are therefore listed separately.
  const plain = Object.values(settings).filter((value) => !/object|function/.test(typeof value));
  return JSON.stringify([
    STEPS.map(({ label }) => translate(label)),
    settings.pagesizes,
    showSmallPageSizeSelector,
    ...plain,
    ...shown,
  ]);
}

export function renderButtons(this: Pager): void {
  const { settings, pagerBar } = this;
  const { page, pages } = shownPage(this.state);
  const hasRows = !this.isTable && !!settings.dataset?.length;
  // Measuring lays the page out, and a table's pager has no numbers to fit.
  const slots = hasRows ? slotsOf(this) : 0;
  const isStandalone = settings.type === 'standalone';
  // The order decides: a setting that is off comes first, then the owner's report when the end is
  // unknown, and only then the page number, which a standalone pager ignores.
  const isDisabled = ({ goesBack, enable, name }: Step): boolean => {
    if (!settings[enable]) return true;
    if (settings.indeterminate) return (goesBack ? this.firstPage : this.lastPage) === true;
    if (isStandalone) return false;
    // With 5 pages and 8 slots there is room for every number, so the first and last arrows are
    // disabled even on page 3.
    const isNeedless = (name === 'first' || name === 'last') && hasRows && slots >= pages;
    return isNeedless || page === (goesBack ? 1 : pages);
  };
  const hasNumbers = hasRows && !settings.indeterminate && !settings.showPageSelectorInput;
  const shown = STEPS.filter(({ show }) => settings[show]);
  const arrows = (goesBack: boolean): JQuery[] =>
    shown
      .filter((step) => step.goesBack === goesBack)
      .map((step) => item(step.item, step.label, createIcon(step.icon)));
  const numbers = hasNumbers ? pageWindow(page, pages, slots) : [];

  // The page counts only where numbers show it; otherwise the buttons outlast a turn of the page.
  // The digits count for the input's mask, which needs a third place when 99 pages become 100.
  const look = lookOf(this, numbers, hasNumbers && page, String(pages).length);
  const isNew = look !== this.look;
  if (isNew) {
    this.look = look;
    // Teardown comes before emptying, since teardownPageSizeSelector looks for its button among
    // the bar's children.
    this.drawn.unwind();
    pagerBar
      .empty()
      .append(...arrows(true), ...numbers.map((each) => numberItem(each, each === page)), ...arrows(false))
      .toggleClass(
        'two-button',
        !settings.showFirstButton && !settings.showLastButton && !settings.showPageSizeSelector,
      );
    for (const element of pagerBar.find('button')) {
      const button = new Button(element);
      this.drawn.push(() => {
        dropTooltips($(element));
        button.destroy();
      });
    }
  }
  // An arrow that is being pressed stays: leaving the page input has just turned the page.
  for (const step of shown)
    if (isNew || pagerBar.find(`.${step.item} > button`).prop('disabled') !== isDisabled(step))
      drawEnabled(this, step, !isDisabled(step));
}

function dropTooltips(button: JQuery): void {
  const cover = button.children('.disabled-tooltip');
  // The tooltip sits on the button or on its cover, depending on the state last drawn, so both are
  // asked before the cover goes.
  for (const each of [button, cover]) controlOf(each, 'tooltip')?.destroy();
  cover.remove();
  button.removeAttr('title');
}

/** A disabled button hears no pointer, so a cover inside it carries the tooltip. */
function drawEnabled(pager: Pager, step: Step, isEnabled: boolean): void {
  const button = pager.pagerBar
    .children(`.${step.item}`)
    .toggleClass('is-disabled', !isEnabled)
    .children('button');
  // renderBar may name a step whose button is not in the bar, because renderButtons draws only
  // those with their show setting on.
  if (!button.length) return;
  dropTooltips(button);
  button.prop('disabled', !isEnabled).attr('aria-disabled', isEnabled ? null : 'true');
  const bearer = isEnabled ? button : $('<span class="disabled-tooltip">').prependTo(button);
  new Tooltip(bearer.attr('title', pager.settings[step.tooltip]));
}

/**
 * Toggles an item that is already in the bar. One left out of the last drawing appears with the
 * next renderButtons, as the changed setting gives a new look.
 */
export function showButton(this: Pager, name: string, value: unknown): void {
  const step = STEPS.find((each) => each.name === name);
  if (!step) return;
  this.settings[step.show] = readsTrue(value);
  this.pagerBar.children(`.${step.item}`).toggleClass('hidden', !readsTrue(value));
}

/**
 * The setting is kept as well, so isDisabled in renderButtons holds to it later.
 */
export function enableButton(this: Pager, name: string, value: unknown): void {
  const step = STEPS.find((each) => each.name === name);
  if (!step) return;
  this.settings[step.enable] = readsTrue(value);
  drawEnabled(this, step, readsTrue(value));
}

/** Shows, hides and disables by the settings, and by what an owner reports. */
export function renderBar(this: Pager, info?: PagingInfo): void {
  const { settings, pagerBar } = this;
  const record = { ...this.state, ...info };
  const page = record.filteredActivePage || record.activePage;
  if (settings.showPageSizeSelector) this.showPageSizeSelector(true);
  for (const { name, show, enable, goesBack } of STEPS) {
    if (!settings[show]) this.showButton(name, false);
    if (!settings[enable]) this.enableButton(name, false);
    const isAtEnd = goesBack ? record.firstPage : record.lastPage;
    // Without a report the button stays as the setting left it. A report can enable it again, but
    // not past the range: with lastPage false on page 8 of 8, next is still disabled.
    if (isAtEnd !== undefined)
      this.enableButton(name, !isAtEnd && page !== (goesBack ? 1 : shownPage(record).pages));
  }

  const shown = STEPS.filter(({ show }) => settings[show]).map((step) => `.${step.item}`);
  const movers = pagerBar.children([...shown, '.pager-count'].join());
  // The total of a list without a known end is that of the page.
  const isOnePage = !record.indeterminate && record.total <= record.pagesize;
  // With 12 rows at 15 a page, this hides the arrows and the page input but leaves the page size
  // menu in place.
  if (settings.hideOnOnePage && isOnePage) movers.addClass('hidden');
  else if (this.hidePagerBar(record)) pagerBar.addClass('hidden');
  else if (settings.hideOnOnePage) pagerBar.add(movers).removeClass('hidden');
  this.initTabIndexes();

  this.mark(pagerBar);
  for (const { item, operation } of STEPS) this.mark(pagerBar.find(`.${item} > button`), `btn-${operation}`);
  this.mark(this.pageSizeSelectorButton, 'btn-pagesize');
  this.mark(pagerBar.find('input'), 'pagesize-input');
  // Each mark ends in the size shown, as in pagesize-opt-25.
  for (const link of controlOf(this.pageSizeSelectorButton, 'popupmenu')?.menu.find('a') ?? [])
    this.mark(link, `pagesize-opt-${link.textContent}`);
}
