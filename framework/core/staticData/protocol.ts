/** How base data travel. The demo server answers in these forms, `download` checks them. */

/** GET /OfflineRequest/AllBaseDataTable?ApplicationType=VOKL answers a list of these: the tables of a full load. */
export interface TableEntry {
  readonly TableID: string;
  /** Shown while the table is on its way. */
  readonly TableName?: string;
  /** 1: may be asked for its changes alone. */
  readonly DeltaUpdate?: unknown;
}

export type Cell = string | number | boolean | null;

/** GET /OfflineRequest/TableData?TableID={id}&Since={UTC text, empty for all rows} */
export interface TableData {
  readonly TableName: string;
  readonly Columns: readonly string[];
  /** Their values in the order of `Columns`. With Since: the rows that are new or changed. */
  readonly Rows: readonly (readonly Cell[])[];
  /** With Since: the primary keys of rows that are gone. */
  readonly Deleted: readonly (string | number)[];
  /** UTC text, by the server's clock: the next changes are wanted from here. */
  readonly Timestamp: string;
}
