import type { ComponentType } from 'react';
import type { StatusList } from '../../common/lists/cardText';
import type { DialogGroup } from '../../common/records/dialogs';
import type { FilterColumn, FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import type { UserDefinedData } from '../kit/fields/fieldTypes';

/** A row of any list, as its card shows it. */
export interface Card {
  readonly primaryKey: string;
  readonly title: string;
  readonly lines: readonly string[];
}
/** Codes by the id of their group. */
export type CodeGroups = Readonly<Record<string, readonly EntityRecord[]>>;
/** What turns codes and status numbers into words. */
export interface CardTexts {
  readonly codeGroups?: CodeGroups | null;
  readonly statusList?: StatusList | null;
}

export interface Cell {
  readonly column: FilterColumn;
  readonly value: unknown;
}
/** A row of a child list, each cell with its column. */
export interface ChildRow {
  readonly filterRow: FilterRow;
  readonly cells: readonly Cell[];
  readonly isEditAllowed?: boolean;
}
/** A column that is typed into. Both names are "Table.Column". */
export interface EditableColumn {
  readonly columnName: string;
  /** The column whose value stands behind the input, such as the unit. */
  readonly readOnlyColumnName?: string;
}
export interface ChildRowProps extends CardTexts {
  readonly row: ChildRow;
  readonly layout: FilterLayoutResponse;
  readonly isEditMode: boolean;
  /** A search is open: the rows that it has found show what was typed, and take nothing until it is closed. */
  readonly isLocked?: boolean;
  readonly editableColumns: readonly EditableColumn[];
  readonly userDefinedData: UserDefinedData | null;
  /** The groups of a cost's own form: they say how each of its inputs is checked. */
  readonly dialogGroups?: readonly DialogGroup[];
  readonly onListItemClick?: (layout: FilterLayoutResponse, row: FilterRow) => void;
  readonly displayErrorMsg?: (text: string) => void;
}
/** A kind of row. The first that fits draws all rows of a child list. */
export interface RowRenderer {
  fits(layout: FilterLayoutResponse, listType: string, editableColumns: readonly EditableColumn[]): boolean;
  readonly Row: ComponentType<ChildRowProps>;
}
