import { getString } from '../facts/texts';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { StringUtils } from '../utils/StringUtils';
import { cardViewTextConversion } from './cardText';
import { getChildFilterParameters, storeChildFilterParameters } from './childParameters';
import {
  getParsedOrderByClause,
  getParsedWhereClause,
  validateIfCachedFilterIsAllowed,
} from './queryClauses';
import * as rowValues from './rowValues';
import { getFilterByConvertedColumn, getFilterByConvertedColumnV2 } from './sortKeys';
import { getTransactionStatusInfo } from './transactionStatus';

const MOST_CAPTIONS = 4;

/** Server-defined lists: their values, texts, parameters and order. */
export const FilterUtils = {
  ...rowValues,

  /** The queue of a record's changes has the record's key as its id. */
  existInFilterContent: (rows: readonly FilterRow[] | null | undefined, queueId: string): boolean =>
    Boolean(queueId) &&
    (rows ?? []).some(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, queueId)),

  /** "Search For" with what the cards show, or with the list's name where that would be too much. */
  getPlaceholderFromLayout(
    layout: Pick<FilterLayoutResponse, 'ColumnList'> | null | undefined,
    name: string,
    useName = false,
  ): string {
    const byIndex = new Map<number, string>();
    for (const { CardViewIndex, Caption } of layout?.ColumnList ?? []) {
      if (CardViewIndex !== -1) byIndex.set(CardViewIndex, Caption);
    }
    const captions = [...byIndex]
      .sort(([a], [b]) => a - b)
      .flatMap(([, caption]) => (StringUtils.isNullOrEmptyOrNULLString(caption) ? [] : caption));
    const isNamed = !layout || useName || captions.length > MOST_CAPTIONS;
    const what = isNamed ? name : StringUtils.joinInOxfordComma(captions);
    return `${getString('Label_SearchFor', 'Search For')} ${what}`.trim();
  },

  // This app uses nothing of what follows.
  getChildFilterParameters,
  storeChildFilterParameters,
  cardViewTextConversion,
  getTransactionStatusInfo,
  getParsedWhereClause,
  getParsedOrderByClause,
  validateIfCachedFilterIsAllowed,
  getFilterByConvertedColumn,
  getFilterByConvertedColumnV2,
};
