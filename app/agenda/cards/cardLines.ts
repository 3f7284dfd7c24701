import { isDateField } from 'tavrin-common/common/constants';
import { cardViewTextConversion, type StatusList } from 'tavrin-common/common/lists/cardText';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { COLUMN } from '../columns';
import type { AgendaCard, CardCell } from './AgendaCard';

/** What turns stored values into words. It is replaced when the words change, also with the locale or the time zone. */
export interface CardWords {
  readonly statusList: StatusList;
  readonly codeGroups: Readonly<Record<string, readonly EntityRecord[]>>;
}

export interface CardLine {
  readonly position: number;
  readonly text: string;
  readonly icon: string;
}

/** These columns have a place of their own on the card, or none. */
const NO_LINE: readonly unknown[] = [COLUMN.errorCount, COLUMN.status, COLUMN.plannedStart];

/** The first pattern that a column's name fits gives its icon. */
const ICONS: readonly (readonly [RegExp, string])[] = [
  [/address/i, '#icon-map-pin'],
  [/equipment|product/i, '#icon-tools'],
  [/account/i, '#icon-group-selection'],
  [/contact/i, '#icon-contacts'],
  [/serviceassignment|serviceorderhead/i, '#icon-service'],
];
const iconOf = (columnName = ''): string =>
  ICONS.find(([pattern]) => pattern.test(columnName))?.[1] ?? '#icon-info';

const positionOf = ({ CardViewIndex }: CardCell): number => ParseUtils.parseWithDefault(CardViewIndex, -1);
export const isOnCard = (cell: CardCell): boolean => positionOf(cell) >= 0;
export const isDateCell = ({ ColumnName, FilterFieldType }: CardCell): boolean =>
  ColumnName === COLUMN.plannedStart || isDateField(ParseUtils.parseInt(FilterFieldType));
export const isAddressCell = ({ ColumnName }: CardCell): boolean =>
  StringUtils.endsWithSome(ColumnName, ['.Address', '_Address', '.ZipCode']);
export const isPhoneCell = ({ ColumnName }: CardCell): boolean =>
  StringUtils.endsWithSome(ColumnName, ['.ContactNumber', '.Contact', '.Phone']);

/** Gives a value in words; empty when there is nothing to show, and for a code whose group is not read yet. */
export function displayText(cell: CardCell, { statusList, codeGroups }: CardWords): string {
  const { ColumnName = '', FilterFieldType, Value, CodeGroupID, Caption } = cell;
  const codes = CodeGroupID ? (codeGroups[CodeGroupID] ?? []) : undefined;
  const type = ParseUtils.parseInt(FilterFieldType);
  const text = cardViewTextConversion(ColumnName, type, Value, statusList, codes, Caption, CodeGroupID);
  return StringUtils.isNullOrEmptyOrNULLStringWithTrim(text) || (Value === 0 && text === '0') ? '' : text;
}

/** Gives the text of the first cell of that kind on the card that has one. */
export function firstText(card: AgendaCard, isOfKind: (cell: CardCell) => boolean, words: CardWords): string {
  const cells = card.Content.filter((cell) => isOnCard(cell) && isOfKind(cell));
  const texts = cells.sort((a, b) => positionOf(a) - positionOf(b)).map((cell) => displayText(cell, words));
  return texts.find(Boolean) ?? '';
}

/** Gives a card's heading and its further lines that have a text. The column that heads its group is left out. */
export function cardLines(
  card: AgendaCard,
  words: CardWords,
  groupByColumn?: string,
): { heading?: CardLine; lines: CardLine[] } {
  const cells = card.Content.filter(
    (cell) => isOnCard(cell) && cell.ColumnName !== groupByColumn && !NO_LINE.includes(cell.ColumnName),
  );
  const positions = [...new Set(cells.map(positionOf))].sort((a, b) => a - b);
  const [heading, ...lines] = positions.map((position) => {
    const ofLine = cells.filter((cell) => positionOf(cell) === position);
    const texts = ofLine.map((cell) => displayText(cell, words)).filter(Boolean);
    return { position, text: texts.join(' | '), icon: iconOf(ofLine.at(-1)?.ColumnName) };
  });
  return { heading, lines: lines.filter(({ text }) => text) };
}
