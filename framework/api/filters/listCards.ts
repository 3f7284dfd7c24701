import { HuxTableIDs } from '../../common/constants';
import { cardViewTextConversion } from '../../common/lists/cardText';
import { mapFilterRowValues } from '../../common/lists/rowValues';
import type {
  CardViewItem,
  FilterColumn,
  FilterContentResponse,
  FilterLayoutResponse,
  FilterRequest,
  FilterRow,
} from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';

/** Codes by the id of their group, as the layout writes it. */
export type CodeGroups = Readonly<Record<string, readonly EntityRecord[]>>;
/** What a card shows, and the values behind it. */
export type Card = Pick<CardViewItem, 'CardHeading' | 'CardDetail' | 'CardDetailExtraline' | 'RawContent'>;

const HEADING = 0;
const EXTRA_LINE: readonly number[] = [1, 2];

const isShown = ({ CardViewIndex, Hidden }: FilterColumn): boolean => CardViewIndex !== -1 && Hidden !== 1;
const joined = (texts: readonly string[]): string =>
  texts.filter((text) => !StringUtils.isNullOrEmptyOrNULLString(text)).join(', ');

/** Writes a record's values on a card, each in the place that its column names. */
export function toCard(layout: FilterLayoutResponse, RawContent: EntityRecord, codeGroups: CodeGroups): Card {
  const hasExtraLine =
    layout.MainTableID.toUpperCase() === HuxTableIDs.KEY_MAINTABLE_RELACCOUNTADDRESSGENERALOBJECT;
  const heading: string[] = [];
  const places = new Map<number, string>();
  for (const column of layout.ColumnList.filter(isShown)) {
    const { ColumnName, FilterFieldType, CodeGroupID, Caption, CardViewIndex } = column;
    const codes = CodeGroupID ? codeGroups[CodeGroupID] : undefined;
    const value = RawContent[ColumnName];
    const type = Number(FilterFieldType);
    const text = cardViewTextConversion(ColumnName, type, value, undefined, codes, Caption, CodeGroupID);
    if (Number(CardViewIndex) === HEADING) heading.push(text);
    else places.set(Number(CardViewIndex), text);
  }
  const inOrder = [...places].sort(([one], [other]) => one - other);
  const line = (isExtra: boolean): string =>
    joined(
      inOrder.flatMap(([index, text]) =>
        (hasExtraLine && EXTRA_LINE.includes(index)) === isExtra ? [text] : [],
      ),
    );
  return {
    CardHeading: joined(heading),
    CardDetail: line(false),
    CardDetailExtraline: line(true),
    RawContent,
  };
}

/** Describes each column of the layout, with its value in a row whose members are "ColumnOrder1", "ColumnOrder2" … */
export const formatCardView = (row: EntityRecord, layout: FilterLayoutResponse) =>
  layout.ColumnList.map((column) => ({
    value: row[`ColumnOrder${column.ColumnOrder}`],
    fielType: Number(column.FilterFieldType),
    columnName: column.ColumnName,
    cardViewIndex: Number(column.CardViewIndex),
    caption: column.Caption,
    codeGroupId: column.CodeGroupID,
    ColumnOrder: column.ColumnOrder,
  }));

/** Writes the cells of one row on a card. */
export const parseCardView = (
  layout: FilterLayoutResponse,
  cells: FilterRow['Row'],
  codeGroups: CodeGroups = {},
): Card => toCard(layout, mapFilterRowValues(layout, { PrimaryKey: '', Row: cells }), codeGroups);

/** Turns the rows that the server sent into cards. */
export const processResult = (
  content: FilterContentResponse | null,
  layout: FilterLayoutResponse,
  { filterGroupId, filterId }: FilterRequest,
  codeGroups: CodeGroups,
): readonly CardViewItem[] =>
  (content?.FilterRow ?? []).map((row) => ({
    PrimaryKey: row.PrimaryKey,
    FilterGroupID: filterGroupId,
    FilterID: filterId ?? '',
    ...parseCardView(layout, row.Row, codeGroups),
  }));
