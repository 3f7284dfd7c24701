// The texts that a row shows, whether or not it is drawn, and whether a keyword is among them.
import { stringUtils } from '../../core/strings';
import { Tmpl } from '../../core/Tmpl';
import { fieldReader } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { formatters } from '../formatters';
import { escapeValue, shownText } from '../formatters/markup';
import type { FilterExpression } from '../settings';
import type { RowTest, ShownTexts } from './rowTest';

/** Markup whose text nobody sees: what is only read out, and the options of a closed list. */
const UNSEEN = /<(span|label)\b[^>]*class="(?:audible|hidden)"[^>]*>.*?<\/\1>|<select\b.*?<\/select>/gs;

const seenText = (markup: string): string =>
  shownText(markup.replace(UNSEEN, '').replaceAll('&nbsp;', ' ').replaceAll('&quot;', '"'));

/** Reads cells through their formatter. The markup never reaches the page, so it is not cleaned. */
export const shownTextsOf =
  (grid: Datagrid): ShownTexts =>
  (column) => {
    const read = fieldReader(column.field);
    const format = column.formatter ?? grid.defaultFormatter;
    const isInField = column.inlineEditor && !column.options;
    if (format === formatters.Text || format === formatters.Colorpicker || isInField)
      return (item) => String(read(item));
    const cell = grid.settings.columns.indexOf(column);
    return (item, index) =>
      seenText(String(format(index, cell, escapeValue(read(item)), column, item, grid) ?? '')).trim();
  };

export function keywordTest(grid: Datagrid, { columnId, value }: FilterExpression): RowTest {
  const { columns, rowTemplate, searchExpandableRow } = grid.settings;
  const text = String(value ?? '').toLowerCase();
  if (!text) return () => true;
  // A culture may group digits by a blank that no key types.
  const keyword = new RegExp(stringUtils.escapeRegExp(text).replace(/\s/g, '\\s'));
  const readers = columns
    .filter(({ id, hidden }) => (columnId === undefined ? id && !hidden : id === columnId))
    .map(shownTextsOf(grid));
  if (rowTemplate && searchExpandableRow && columnId === undefined)
    readers.push((item) => seenText(Tmpl.compile(rowTemplate, item)));
  return (item, index) => readers.some((read) => keyword.test(read(item, index).toLowerCase()));
}
