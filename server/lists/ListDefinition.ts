import { FilterFieldTypes } from 'tavrin-common/common/constants/screens';
import type { DemoTable } from '../data/tables';
import type { StoredRecord } from '../store/Table';
import type { JoinedRow } from './JoinedRow';

/** A slot hands a value from an opened row to the lists of its record, which select by it. */
export type Slot = 'P0' | 'P1' | 'P2' | 'P3' | 'P4' | 'P8' | 'PA' | 'PB';

/** The name of the column that counts the rows of the whole list, from 1. */
export const ROW_NUMBER = 'RowNumber';

export interface ListColumn {
  /** "Table.Column"; without a point it is a text of this list only. */
  readonly name: string;
  readonly caption: string;
  /** Line on the card: 0 is its title, -1 nowhere. */
  readonly card: number;
  readonly isHidden: boolean;
  readonly type: number;
  readonly codes?: string;
  /** The slot that this value fills for the lists of an opened row. */
  readonly fills?: Slot;
  /** The "Table.Column" that gives the value, where `name` does not. */
  readonly from?: string;
}
type More = Partial<Pick<ListColumn, 'type' | 'codes' | 'fills' | 'from'>>;

export interface ListPart {
  readonly id: string;
  readonly name: string;
  readonly only?: (row: JoinedRow) => boolean;
  /** Numbers that columns of the main table must have. The list's query names them too. */
  readonly where?: Readonly<Record<string, number>>;
}

export interface ListDefinition {
  readonly id: string;
  readonly mainTable: DemoTable;
  /** Further tables whose rows stand among those of the main table. */
  readonly moreTables?: readonly DemoTable[];
  readonly rowLink: string | null;
  /** The rows of a closed list do not open. */
  readonly isClosed?: boolean;
  readonly isPaged?: boolean;
  /** "Table.Column" of a row that must equal the value in the slot. */
  readonly by?: Readonly<Record<string, Slot>>;
  /** Parameters that a request may give, each with the "Table.Column" that must then equal it. */
  readonly narrowedBy?: Readonly<Record<string, string>>;
  readonly only?: (row: JoinedRow, user: StoredRecord) => boolean;
  /** The sub-filters. A request that names none of them gets the first. */
  readonly parts?: readonly ListPart[];
  /** The order of the rows, as the list's query says it: "Table.Column DESC". */
  readonly orderBy?: string;
  /** The order of rows that are equal in that column. */
  readonly amongEqual?: (row: JoinedRow) => number;
  readonly columns: readonly ListColumn[];
}

const typeOf = (name: string): number =>
  name.endsWith('DATE') ? FilterFieldTypes.dateTime : FilterFieldTypes.text;

/** A column that stands in this line of the card. */
export const card = (line: number, name: string, caption: string, more: More = {}): ListColumn => ({
  name,
  caption,
  card: line,
  isHidden: false,
  type: typeOf(name),
  ...more,
});

/** A column that is not on the card, but wherever all of a row is shown. */
export const shown = (name: string, caption: string, more: More = {}): ListColumn =>
  card(-1, name, caption, more);

/** A column that only the app's rules read. */
export const hidden = (name: string, more: More = {}): ListColumn => ({
  ...card(-1, name, name, more),
  isHidden: true,
});
export const allHidden = (table: string, names: string): readonly ListColumn[] =>
  names.split(/\s+/).map((name) => hidden(`${table}.${name}`));

export const decimal = { type: FilterFieldTypes.decimal };
