// Clicks and keys. They are heard on the bar, whose content is drawn anew with each page.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { watchRoom } from '../toolbar/room';
import type { Pager } from './Pager';
import { commitPage } from './selectors';
import { STEPS } from './settings';
import { shownPage } from './state';

const INPUT_MOVES: Readonly<Record<string, number>> = { ArrowDown: -1, ArrowUp: 1 };
const BUTTON_MOVES: Readonly<Record<string, number>> = { ...INPUT_MOVES, ArrowLeft: -1, ArrowRight: 1 };

/** The controls that can take the focus now. */
export const usableControls = (pager: Pager): HTMLElement[] =>
  pager.focusableElements.filter((each) => !each.matches(':disabled, li.hidden *'));

/** Makes one control the bar's only tab stop. */
export function setTabStop(pager: Pager, stop: HTMLElement | undefined): void {
  if (pager.settings.tabbable) return;
  for (const each of pager.focusableElements) $(each).attr('tabindex', each === stop ? null : -1);
}

function turnPage(pager: Pager, button: JQuery): void {
  // A grid's cell editor would be left hanging over the next page.
  if ($('.datagrid-dropdown-list').remove().length)
    $('td.is-editing').has('.dropdown').removeClass('is-editing');
  const { page } = shownPage(pager.state);
  const step = STEPS.find(({ item }) => button.parent().hasClass(item));
  const targets = {
    first: () => 1,
    previous: () => page - 1,
    next: () => Math.abs(page) + 1,
    last: () => pager.pageCount(),
  };
  const target = step ? targets[step.name]() : Math.max(1, Number(button.attr('data-page')) || 1);
  pager.setActivePage(target, false, step?.operation ?? 'page');
  pager.triggerPagingEvents(page);
}

function moveFocus(pager: Pager, event: JQuery.KeyDownEvent): void {
  const move = (event.target.matches('input') ? INPUT_MOVES : BUTTON_MOVES)[event.key];
  if (!move || pager.settings.tabbable || $('.popupmenu.is-open').length) return;
  event.preventDefault();
  const controls = usableControls(pager);
  const next = controls.at((controls.indexOf(event.target) + move) % controls.length);
  setTabStop(pager, next);
  next?.focus();
}

export function bindBar(pager: Pager): void {
  const { pagerBar } = pager;
  // In a closed tab there was no width to fit the numbers into. A grid's pager has none.
  if (!pager.isTable) watchRoom(pager, pagerBar, () => pagerBar.width() && pager.render());
  pager.listen(pagerBar, 'click', '.btn-icon', (event) => {
    event.preventDefault();
    if (!event.currentTarget.matches(':disabled')) turnPage(pager, $(event.currentTarget));
  });
  pager.listen(pagerBar, 'keydown', (event) => moveFocus(pager, event));
  pager.listen(pagerBar, 'keydown', '.pager-pagesize > button', (event) => {
    const menu = controlOf(event.currentTarget, 'popupmenu');
    if (event.key !== 'ArrowDown' || !pager.settings.tabbable || menu?.isOpen) return true;
    menu?.open();
    return false;
  });
  pager.listen(pagerBar, 'focusout keydown', 'input', (event: JQuery.TriggeredEvent) => {
    const input = pager.pageSelectorInput;
    if (!input || pager.isRendering || (event.type === 'keydown' && event.key !== 'Enter')) return true;
    commitPage(pager, input);
    return event.type !== 'keydown';
  });
}
