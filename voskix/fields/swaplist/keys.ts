// The keys. Alt with an arrow moves items as a drag would: sideways to the next list, up and down within their own.
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import { neighbourOf } from './buttons';
import { finishMove, takeItem } from './moving';
import type { SwapList } from './SwapList';

const sideways = (key: string): number => ({ ArrowLeft: -1, ArrowRight: 1 })[key] ?? 0;

function moveByKey(swap: SwapList, item: JQuery, key: string): void {
  const container = item.closest(swap.containers);
  const name = swap.nameOf(container);
  if (!name || !swap.settings.draggable[name]) return;
  const step = sideways(key) * (isRTL() ? -1 : 1);
  const target = step ? neighbourOf(swap, name, step) : container;
  if (!target) return;
  takeItem(swap, item);
  const { selections } = swap;
  selections.droptarget = target;
  if (!step) {
    const others = (way: 'prevAll' | 'nextAll'): JQuery => item[way](':not(.is-selected, .hidden)');
    const passed = others(key === 'ArrowUp' ? 'prevAll' : 'nextAll').first();
    const related = key === 'ArrowUp' ? passed : others('nextAll').eq(1);
    if (!passed.length) selections.droptarget = null;
    selections.related = related.length ? related : null;
  }
  finishMove(swap, true);
}

export function bindKeys(swap: SwapList): void {
  swap.listen(swap.containers, 'keydown', '.listview li:not(.is-disabled)', (event) => {
    if (!event.altKey || !event.key.startsWith('Arrow') || event.target !== event.currentTarget) return;
    event.preventDefault();
    moveByKey(swap, $(event.currentTarget), event.key);
  });
  swap.listen(swap.selectedButtons, 'keydown', (event) => {
    if (sideways(event.key)) swap.selectedButtons.not(event.currentTarget)[0]?.focus();
  });
  // Tab leads from a list's buttons to the first item that they would move, unless a search field stands between.
  swap.on('keydown', swap.tabButtonsStr, (event) => {
    const list = swap.listOf($(event.currentTarget).closest(swap.containers));
    const isAhead = list && $(event.currentTarget).add(list.element).last().is(list.element);
    if (event.key !== 'Tab' || event.shiftKey || !isAhead || list.searchfield.length) return;
    const [first] = list.getSelected();
    if (!first) return;
    event.preventDefault();
    list.focus(first);
  });
}
