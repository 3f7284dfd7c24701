import type { FlatRow } from '../../../common/cache/filterRows';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { cardOf, flatCells } from '../cards/cardOf';
import type { Card, CardTexts } from '../rowTypes';
import { timeReportCard } from './timeReportCard';

/** The card of a row of `FilterList`. `isShortTimeReport`: see `showsShortTimeReports`. */
export const listCard = (
  layout: FilterLayoutResponse,
  row: FlatRow,
  texts: CardTexts & { readonly isShortTimeReport?: boolean },
): Card & { readonly isDraft: boolean } =>
  texts.isShortTimeReport
    ? timeReportCard(layout, row, texts)
    : { ...cardOf(row.PrimaryKey, layout.ColumnList, flatCells(row), texts), isDraft: false };
