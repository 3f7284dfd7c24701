// The input for the page number, and the menu of page sizes.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import { MaskInput } from '../../masks/maskinput/MaskInput';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import type { Pager } from './Pager';
import { setPageSize, shownPage } from './state';

export function renderPageSelectorInput(this: Pager): void {
  const { settings, pagerBar } = this;
  // A table with a known total gets the input even when the setting is off.
  if (!settings.showPageSelectorInput && !(this.isTable && !settings.indeterminate)) return;
  const { page, pages } = shownPage(this.state);
  if (!pagerBar.children('.pager-count').length) {
    // Escaping comes first, so the words of the text cannot become markup while the two tokens
    // still can.
    const label = escapeHTML(settings.pageSelectorInputText ?? translate('PageOf'))
      .replace('{0}', '<input class="new-mask" name="pager-pageno" autocomplete="off" inputmode="numeric">')
      .replace('{1}', '<span class="pager-total-pages"></span>');
    // The item is hung behind the previous arrow, so renderButtons has to run before this.
    pagerBar.children('.pager-prev').after(`<li class="pager-count"><label>${label} </label></li>`);
  }
  pagerBar.find('.pager-total-pages').text(pages);
  for (const field of pagerBar.find<HTMLInputElement>('.pager-count input')) {
    // Fresh totals leave a page number alone that somebody is typing.
    const isTyping = field === document.activeElement && field.value !== field.defaultValue;
    // isTyping had to be read before this line, because it compares the value with the page of the
    // last drawing.
    field.defaultValue = String(page);
    if (!isTyping) field.value = field.defaultValue;
  }

  const input = this.pageSelectorInput;
  if (!input || controlOf(input, 'mask')) return;
  // 120 pages give '###'. A change in the number of digits makes renderButtons draw anew, which
  // also drops the old mask.
  const pattern = '#'.repeat(String(pages).length);
  const mask = new MaskInput(input, { pattern, mode: 'number', processOnInitialize: false });
  this.drawn.push(() => mask.destroy());
}

/** Goes to the page that was typed. */
export function commitPage(pager: Pager, input: HTMLInputElement): void {
  const previous = shownPage(pager.state).page;
  // A number out of range comes back as the active page: 500 typed on page 7 of 120 gives 7.
  const page = pager.adjustPageCount(Number.parseInt(input.value, 10));
  // This undoes a number out of range, and makes the value equal to defaultValue, so the render in
  // setActivePage can fill in the new page while the input has the focus.
  input.value = String(previous);
  // After Enter has turned the page, leaving the input commits once more and ends here without a
  // second event.
  if (page === previous) return;
  pager.setActivePage(page, false, 'page');
  pager.triggerPagingEvents(previous);
}

function pageSizeItem({ settings, showSmallPageSizeSelector: isSmall }: Pager): JQuery {
  const { pagesize, pagesizes } = settings;
  const words = (key: string): string => escapeHTML(translate(key, { showBrackets: false }));
  const size = escapeHTML(String(pagesize));
  const heading = words(settings.pageSizeSelectorTextNoToken);
  const label = isSmall
    ? `<span class="record-count">${size}</span> <span class="audible">${heading}</span>`
    : `<span>${words(settings.pageSizeSelectorText).replace('{0}', size)}</span>`;
  // changePageSize reads the size back from the link's text, so that text must begin with the
  // number.
  const choices = pagesizes.map((each) =>
    $('<li>')
      .toggleClass('is-checked', each === pagesize)
      .append($('<a href="#">').text(each)),
  );
  return $('<li class="pager-pagesize">').append(
    `<button type="button" class="btn-menu">${label}${createIcon({ icon: 'dropdown', classes: 'icon-dropdown' })}</button>`,
    $('<ul class="popupmenu is-selectable">').append(
      isSmall ? `<li class="heading">${heading}</li>` : '',
      ...choices,
    ),
  );
}

export function renderPageSizeSelectorButton(this: Pager): void {
  const { showPageSizeSelector, pagesizes, pageSizeMenuSettings } = this.settings;
  // A single size leaves nothing to choose, and a button that is still there is kept.
  if (!showPageSizeSelector || pagesizes.length < 2 || this.pageSizeSelectorButton) return;
  const button = pageSizeItem(this).appendTo(this.pagerBar).children('button');
  // The pager's own menu settings come last and can replace the placement given here.
  new PopupMenu(button, {
    placementOpts: { parent: button, parentXAlignment: isRTL() ? 'left' : 'right', strategies: ['flip'] },
    ...pageSizeMenuSettings,
  });
  button.on('selected.pager', (event, link: JQuery) => {
    event.stopPropagation();
    this.changePageSize(link);
  });
  this.drawn.push(() => this.teardownPageSizeSelector());
}

export function teardownPageSizeSelector(this: Pager): void {
  const item = this.pagerBar.children('.pager-pagesize');
  const popup = controlOf(item.children('button'), 'popupmenu');
  popup?.destroy();
  // The menu is removed separately, in case it does not lie inside the item.
  item.add(popup?.menu ?? []).remove();
}

export function changePageSize(this: Pager, link: JQuery | HTMLElement): void {
  const { settings } = this;
  const tag = $(link);
  const pagesize = Number.parseInt(tag.text(), 10);
  tag.parent().addClass('is-checked').siblings().removeClass('is-checked');
  // The size has to change before the page does, since setActivePage renders with it: 1,800 rows
  // have 120 pages at 15 but 24 at 75.
  setPageSize(this, pagesize);
  // The force flag makes the owner save its settings even if page 1 was active already.
  this.setActivePage(1, true, 'first');
  const change = { tag, pagesize, settings };
  settings.onPageSizeChange?.(this, change);
  this.raise('pagesizechange', change);
}
