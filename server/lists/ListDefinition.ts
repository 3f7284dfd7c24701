import { FilterFieldTypes } from 'tavrin-common/common/constants/screens';
import type { DemoTable } from '../data/tables';
import type { StoredRecord } from '../store/Table';
import type { JoinedRow } from './JoinedRow';

/** Where a list gets what it selects by: from the row that was opened before it. */
export type Slot = 'P0' | 'P1' | 'P2' | 'P3' | 'P4' | 'P8' | 'PA' | 'PB';

export interface ListColumn {
  /** "Table.Column"; without a point it is a text of this list only. */
  readonly name: string;
  readonly caption: string;
  /** Line on the card: 0 is its title, -1 nowhere. */
  readonly card: number;
  readonly isHidden: boolean;
  readonly type: number;
  readonly codes?: string;
  /** What the lists of an opened row select by. */
  readonly fills?: Slot;
  /** For texts of this list only: where they come from. */
  readonly from?: string;
}
type More = Partial<Pick<ListColumn, 'type' | 'codes' | 'fills' | 'from'>>;

export interface ListDefinition {
  readonly id: string;
  readonly mainTable: DemoTable;
  /** Whose rows stand among those of the main table. */
  readonly moreTables?: readonly DemoTable[];
  readonly rowLink: string | null;
  /** Rows of a child list that do not open. */
  readonly isClosed?: boolean;
  readonly isPaged?: boolean;
  /** "Table.Column" of a row that must equal the value in the slot. */
  readonly by?: Readonly<Record<string, Slot>>;
  readonly only?: (row: JoinedRow, user: StoredRecord) => boolean;
  readonly parts?: readonly { id: string; name: string; only?: (row: JoinedRow) => boolean }[];
  /** As the list's query says it: "Table.Column DESC". */
  readonly orderBy?: string;
  readonly columns: readonly ListColumn[];
}

const typeOf = (name: string): number =>
  name.endsWith('DATE') ? FilterFieldTypes.dateTime : FilterFieldTypes.text;

/** On the card, in this line of it. */
export const card = (line: number, name: string, caption: string, more: More = {}): ListColumn => ({
  name,
  caption,
  card: line,
  isHidden: false,
  type: typeOf(name),
  ...more,
});

/** Not on the card, but wherever all of a row is shown. */
export const shown = (name: string, caption: string, more: More = {}): ListColumn =>
  card(-1, name, caption, more);

/** For the app alone. */
export const hidden = (name: string, more: More = {}): ListColumn => ({
  ...card(-1, name, name, more),
  isHidden: true,
});
export const allHidden = (table: string, names: string): readonly ListColumn[] =>
  names.split(/\s+/).map((name) => hidden(`${table}.${name}`));

export const decimal = { type: FilterFieldTypes.decimal };
