/*
 * Switches a grid between row heights and evens out rows whose height follows their content. A
 * change is stored in the settings first, because the classes, the menu ticks and the redraw all
 * read it from there. Levelling is separate: it works on drawn rows and sets their heights in the
 * panes directly.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { Datagrid } from '../Datagrid';
import type { RowHeight } from '../settings';
import type { DrawnRow } from './drawing';

/**
 * Two heights may share one object, as `normal` and `large` do. Such a pair has the same name and
 * so the same class.
 */
const NORMAL = { name: 'normal', rowPx: 50, headerPx: 40, paddingPx: 16 };
const SMALL = { name: 'small', rowPx: 30, headerPx: 25, paddingPx: 8 };
/** The measures of each row height. `Datagrid.css` has the same. */
const METRICS: Readonly<Record<RowHeight, typeof NORMAL>> = {
  'extra-small': { name: 'extra-small', rowPx: 27, headerPx: 22, paddingPx: 8 },
  short: SMALL,
  small: SMALL,
  medium: { name: 'medium', rowPx: 40, headerPx: 30, paddingPx: 12 },
  normal: NORMAL,
  large: NORMAL,
};
/**
 * A height that the table lacks gets the small measures.
 */
export const metricsOf = (height: RowHeight): typeof NORMAL => METRICS[height] ?? SMALL;
export const isRowHeight = (value: unknown): value is RowHeight => Object.hasOwn(METRICS, String(value));

export function rowHeight(this: Datagrid, height?: RowHeight): RowHeight {
  const before = this.settings.rowHeight;
  // Without an argument the present height is applied, saved and drawn again, but no event is
  // raised.
  const after = height || before;
  this.settings.rowHeight = after;
  this.setRowHeightClass();
  this.saveUserSettings();
  this.rerender();
  if (after !== before) this.ask('rowheightchanged', { before, after });
  return after;
}

export function setRowHeightClass(this: Datagrid): void {
  const { name } = metricsOf(this.settings.rowHeight);
  for (const each of Object.keys(METRICS)) {
    // The name comes from the measures, not from the setting: `large` turns on `normal-rowheight`,
    // and `large-rowheight` stays off. Going through all keys also removes the class of the height
    // before.
    this.setClass(this.element, `${each}-rowheight`, each === name);
    for (const { table } of this.panes) table.classList.toggle(`${each}-rowheight`, each === name);
  }
  this.refreshSelectedRowHeight();
}

/** Ticks the present height in the toolbar's menu. */
export function refreshSelectedRowHeight(this: Datagrid): void {
  const button = this.toolbar.find('.btn-actions');
  const menu = controlOf(button, 'popupmenu')?.menu ?? button.next('.popupmenu');
  for (const [height, metrics] of Object.entries(METRICS)) {
    // Measures are compared by identity, so with `short` set, the entries for `short` and `small`
    // are both ticked.
    const isChecked = metrics === metricsOf(this.settings.rowHeight);
    const link = $(menu).find(`[data-option="row-${height}"]`);
    link.filter('[aria-checked]').attr('aria-checked', String(isChecked));
    link.parent().toggleClass('is-checked', isChecked);
  }
  const arrowsPx = this.getTargetHeight();
  if (arrowsPx) this.element.find('.drag-target-arrows').css('height', arrowsPx);
}

/** Levels rows whose height follows their content. */
export function levelHeights(grid: Datagrid, rows: readonly DrawnRow[]): void {
  if (grid.settings.fixedRowHeight === 'auto') level(rows);
}
/** Gives each row the same height in all panes. All are measured before any is set, which takes one layout. */
export function level(rows: readonly DrawnRow[]): void {
  // Heights from an earlier pass must go first, or they would be measured again and a row could
  // not shrink.
  for (const { nodes } of rows) $(nodes).css('height', '');
  const heights = rows.map(({ nodes }) => Math.max(...nodes.map((node) => node.offsetHeight)));
  // Nodes of 32 and 48 pixels both get 48. A row that measures 0, as a hidden one does, gets no
  // fixed height, so it is not stuck at 0 when shown.
  for (const [at, { nodes }] of rows.entries()) $(nodes).css('height', heights[at] || '');
}
