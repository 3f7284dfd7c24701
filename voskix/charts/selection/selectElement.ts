/*
 * Toggles one element of a set of groups and keeps the result in `state.selected`. A deselection
 * fires `selected` too, with an empty record.
 */
import $ from 'jquery';
import { state } from '../services/state';
import type { ChartRecord, Series } from '../settings';
import { clearSelected, isSelected, singleOut } from './elements';

/** Selects a line group, or deselects the one that is selected. */
export function selectElement(
  target: Element,
  groups: readonly Element[],
  data: ChartRecord,
  host: JQuery | Element | undefined,
  dataset: readonly Series[],
  isInitial = false,
): void {
  const isSelecting = !isSelected(target);
  // Cleared before `data` is marked, since `data` may belong to this same dataset.
  clearSelected(dataset);
  if (isSelecting) data.selected = true;
  singleOut(groups, isSelecting ? target : undefined);
  const list = [{ elem: target, data: isSelecting ? data : {} }];
  state.selected = isSelecting ? list : [];
  if (!isInitial) $(host ?? []).triggerHandler('selected', [list]);
}
