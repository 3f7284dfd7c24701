// Cells that show where a value stands: by its colour, as a bar, or as steps.
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { formatNumber } from '../../locale/formatNumber';
import type { Column, ValueRange } from '../columns/column';
import { classes, textOf } from './markup';

/** More steps than a cell could show; the number comes from data. */
const MOST_STEPS = 100;

/** The classes and the text of the last of the column's ranges that holds the value. */
export function ClassRange(
  _row: number,
  _cell: number,
  value: unknown,
  column: Column,
): { classes: string; text: string } {
  // A range with a value of its own is matched by that alone, escaped as the cell's value is, and
  // its bounds are ignored. Otherwise both bounds count as inside and a missing one is open. An
  // empty text is shut out first, since `Number('')` is 0 and would land in a range from 0 to 10.
  const holds = ({ min, max, value: own }: ValueRange): boolean =>
    own === undefined
      ? value !== '' && Number(value) >= (min ?? -Infinity) && Number(value) <= (max ?? Infinity)
      : escapeHTML(own) === value;
  // Where ranges overlap, the later one wins: with 0 to 10 and then 5 to 10, a 7 takes the second.
  const range = column.ranges?.findLast(holds);
  return { classes: range?.classes ?? '', text: range?.text ?? '' };
}

export function Tag(row: number, cell: number, value: unknown, column: Column): string {
  const names = ClassRange(row, cell, value, column).classes;
  if (!column.editorOptions?.clickable)
    return `<span class="${classes('tag', names, 'hide-focus')}"><span class="tag-content">${textOf(value)}</span></span>`;
  return (
    `<span class="${classes('tag is-linkable hide-focus', names)}"><a class="tag-content" href="#">#${textOf(value)}</a>` +
    '<button type="button" class="btn-linkable" focusable="false" tabindex="-1" aria-hidden="true">' +
    `${createIcon({ icon: 'caret-right', classes: 'caret-right' })}</button></span>`
  );
}

export function Badge(row: number, cell: number, value: unknown, column: Column): string {
  const [range, text] = [ClassRange(row, cell, value, column), textOf(value)];
  const meaning = range.text && `<span class="audible"> ${range.text}</span>`;
  // An empty value gives no badge, even if a range holds it. A 0 has become the text `0` by now
  // and is drawn.
  return text && `<span class="${classes('badge', range.classes)}">${text}${meaning}</span>`;
}

/** Shows the icon that the range's class names, and the range's text or else the value. */
export function Alert(row: number, cell: number, value: unknown, column: Column): string {
  const range = ClassRange(row, cell, value, column);
  const icon =
    range.classes &&
    createIcon({ icon: range.classes, classes: `datagrid-alert-icon icon-${range.classes}` });
  return `${icon}<span class="datagrid-alert-text">${range.text || textOf(value)}</span>`;
}

export function TargetedAchievement(row: number, cell: number, value: unknown, column: Column): string {
  // 0.29 * 100 is 28.999999999999996, and the locale cuts digits off.
  const hundredths = Number(((Number(value) || 0) * 100).toPrecision(15));
  const format = column.numberFormat ?? { minimumFractionDigits: 2, maximumFractionDigits: 2 };
  const percent = formatNumber(hundredths, format) ?? '';
  // A style needs a point as its decimal sign, so `29,00` becomes `29.00`. Grouping breaks this:
  // `1.234,50` becomes `1.234.50`, which is not a number, and the width falls back to 1234.5.
  const withPoint = percent.replace(',', '.');
  // A text with grouped or other digits is no width.
  const width = Math.abs(Number(withPoint) - hundredths) < 1 ? withPoint : hundredths;

  let text = `${percent}%`;
  if (column.text) {
    text = column.text;
    // Each spelling of a place is filled at its first occurrence. The filling comes from a
    // function because `replace` would otherwise read signs such as `$&` in it as instructions.
    for (const [name, filling] of Object.entries({ value: textOf(value), percent }))
      for (const place of [`{{${name}}}`, `<% ${name} %>`, `<%${name}%>`])
        text = text.replace(place, () => filling);
    // Set on the column itself, so it outlasts this call. The text then gets the class of a
    // visible one in place of `audible`.
    column.showPercentText = true;
  }
  // The ranges are held against the percentage, not the raw value: 0.29 is looked up as 29.
  const colour = ClassRange(row, cell, width, column).classes || 'primary';
  return (
    '<div class="total bar chart-completion-target chart-targeted-achievement">' +
    `<div class="target remaining bar" style="width: ${Number.parseFloat(String(column.target)) || 0}%"></div>` +
    `<div class="completed bar ${colour}" style="width: ${width}%"></div>` +
    `<div class="${column.showPercentText ? 'chart-targeted-text l-center' : 'audible'}">${text}</div></div>`
  );
}

export function ProcessIndicator(_row: number, _cell: number, value: unknown): string {
  const given = (value ?? {}) as { steps?: unknown; current?: unknown };
  const [count, current] = [Number(given.steps), Number(given.current) || 0];
  if (!count) return '';
  // The drawing stops at `MOST_STEPS`, while the label keeps the given count. Steps count from 0
  // here: with `current` 2 of 3, steps 0 and 1 are darker and step 1 is the one in progress.
  const steps = Array.from({ length: Math.min(count, MOST_STEPS) }, (_each, step) => {
    const darker = step < current && 'darker';
    return (
      `<div class="step"><div class="lines"><span class="${classes('indicator', step === current - 1 && 'current processing', darker)}"></span>` +
      `<span class="${classes('separator', darker)}"></span></div></div>`
    );
  });
  return (
    `<div class="process-indicator compact responsive" role="img" aria-label="${current} / ${count}">` +
    `<div class="display">${steps.join('')}</div></div>`
  );
}
