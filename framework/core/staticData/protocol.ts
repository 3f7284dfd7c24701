/** How base data travel. The demo server answers in these forms, `download` checks them. */

/** GET /OfflineRequest/AllBaseDataTable?ApplicationType=VOKL answers a list of these: the tables of a full load. */
export interface TableEntry {
  readonly TableID: string;
  /** The name that is shown while the table is on its way. */
  readonly TableName?: string;
  /** 1: may be asked for its changes alone. */
  readonly DeltaUpdate?: unknown;
}

export type Cell = string | number | boolean | null;

/** GET /OfflineRequest/TableData?TableID={id}&Since={UTC text, empty for all rows} */
export interface TableData {
  readonly TableName: string;
  readonly Columns: readonly string[];
  /** Each row's values in the order of `Columns`; with Since, only the rows that are new or changed. */
  readonly Rows: readonly (readonly Cell[])[];
  /** The primary keys of the rows that are gone; only an answer with Since has any. */
  readonly Deleted: readonly (string | number)[];
  /** UTC text, by the server's clock: the next changes are wanted from here. */
  readonly Timestamp: string;
}
