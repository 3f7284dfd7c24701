export interface BaseDataQuerySpec {
  tablesToJoin: readonly string[] | string;
  distinct?: boolean;
  columnSelections?: readonly string[]; // "Table.Column", read back as Table_Column
  propertiesToJoinOn?: readonly (readonly string[])[]; // for each join: its left and its right column
  joinTypes?: readonly string[];
  searchByColumns?: readonly string[];
  orderByColumns?: readonly string[];
  orderByAsc?: boolean;
  multiFilters?: { filters: string; values: readonly unknown[] }; // condition with "?", and its values
  selfJoin?: {
    joinType: string;
    tbl: string;
    alias: string;
    filters: string;
    columnsFromJoinStatement?: readonly string[];
  };
  columnsForSelfJoin?: readonly string[];
}
export interface BaseDataPagingOptions {
  pageSize?: number;
  pageNumber?: number;
  /** A list of texts finds the rows that have all of them. */
  searchString?: string | readonly string[] | null;
  startIdentifier?: string | null;
  endIdentifier?: string | null;
  scrollTop?: boolean;
  withFirstItemBlank?: boolean;
  orderByWithOneColumnOnly?: boolean;
  overrideOrderBy?: boolean;
  concatString?: string;
}
export interface IndexRecord {
  tableName: string;
  indices: readonly {
    name: string;
    columns: readonly string[];
    unique: boolean;
    caseInsensitive: boolean;
    reverseOrder: boolean;
  }[];
}
