import type { SqlDatabase } from 'platform/sql/database';
import { TableIDs } from '../../common/constants';
import type { FilterContentResponse, FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { ParamSet } from './ParamsMapping';
import { Table, write } from './table';

/** The place of a column by the name under which its value is wanted. */
type Places = Readonly<Record<string, number>>;

export interface ContentRecord {
  FilterGroupId: string;
  FilterId: string;
  /** What the content was fetched with. */
  ParamsUsed: ParamSet | null;
  RowPrimaryKey: string;
  /** What child lists are fetched with for this row. */
  ChildFilterParameters: ParamSet;
  /** The element, when the row is an assignment. */
  SpecialColumns: ParamSet;
}

export const neededColumns = new Table<{
  FilterGroupId: string;
  ChildFilterParameters: Places;
  SpecialColumns: Places;
}>(
  'filterlayout_column_mapping',
  { FilterGroupId: 'id', ChildFilterParameters: 'json', SpecialColumns: 'json' },
  ['FilterGroupId'],
);
export const filterContents = new Table<ContentRecord>(
  'filtercontent_mapping',
  {
    FilterGroupId: 'id',
    FilterId: 'id',
    ParamsUsed: 'json',
    RowPrimaryKey: 'id',
    ChildFilterParameters: 'json',
    SpecialColumns: 'json',
  },
  ['FilterGroupId', 'FilterId', 'ParamsUsed', 'RowPrimaryKey'],
);

export const ASSIGNMENT_ELEMENT = 'ServiceAssignmentElement.ServiceAssignmentElementID';

const pick = ({ Row }: FilterRow, places: Places): ParamSet =>
  Object.fromEntries(
    Object.entries(places).map(([name, place]) => [
      name,
      Row.find(({ ColumnOrder }) => ColumnOrder === place)?.Value ?? null,
    ]),
  );

const contentsOfFilter = (
  db: SqlDatabase,
  FilterGroupId: string,
  FilterId: string,
  limit: number,
): Promise<ContentRecord[] | undefined> => filterContents.find(db, { FilterGroupId, FilterId }, { limit });

/** Keeps what the rest of the download needs of each row of the downloaded lists. */
export const FilterLayoutColumnMapping = {
  saveFilterLayout(db: SqlDatabase, layout: FilterLayoutResponse): Promise<void> {
    const isOfAssignments = layout.MainTableID.toUpperCase() === TableIDs.ServiceAssignment;
    const parameters = layout.ColumnList.flatMap(({ ChildFilterParameter, ColumnOrder }) =>
      ChildFilterParameter ? [[ChildFilterParameter, ColumnOrder]] : [],
    );
    const elements = layout.ColumnList.filter(
      ({ ColumnName }) => isOfAssignments && ColumnName === ASSIGNMENT_ELEMENT,
    ).map(({ ColumnName, ColumnOrder }) => [ColumnName, ColumnOrder]);
    const columns = {
      FilterGroupId: layout.FilterGroupID,
      ChildFilterParameters: Object.fromEntries(parameters),
      SpecialColumns: Object.fromEntries(elements),
    };
    return write(db, neededColumns.replacing([columns]));
  },
  /** Fails for a list whose layout was not saved, also when it was cleared just now. */
  saveFilterContent(
    db: SqlDatabase,
    FilterGroupId: string,
    FilterId: string,
    ParamsUsed: ParamSet | null,
    content: FilterContentResponse,
  ): Promise<void> {
    return db.transaction(async (tx) => {
      const { rows } = await tx.run(...neededColumns.selecting({ FilterGroupId }));
      const [columns] = neededColumns.records(rows);
      if (!columns) throw new Error(`The layout of list ${FilterGroupId} is not known`);
      const records = content.FilterRow.map((row) => ({
        FilterGroupId,
        FilterId,
        ParamsUsed,
        RowPrimaryKey: row.PrimaryKey,
        ChildFilterParameters: pick(row, columns.ChildFilterParameters),
        SpecialColumns: pick(row, columns.SpecialColumns),
      }));
      const { sql, lists = [] } = filterContents.replacing(records);
      await tx.runMany(sql, lists);
    });
  },
  /** Gives the keys of a list's rows, under whichever filter and parameter set they came. */
  getAllDistinctRowPrimaryKeys: (
    db: SqlDatabase,
    FilterGroupId: string,
  ): Promise<ContentRecord[] | undefined> => filterContents.find(db, { FilterGroupId }),
  /** Gives each row of a list once for each parameter set that it came with. */
  getAllDistinctParamsUsed: (db: SqlDatabase, FilterGroupId: string): Promise<ContentRecord[] | undefined> =>
    filterContents.find(db, { FilterGroupId }, { onceBy: ['ParamsUsed', 'RowPrimaryKey'] }),
  /** Removes the rows of all lists and keeps their layouts. */
  clearFilterContentsDBs: (db: SqlDatabase): Promise<void> => filterContents.clear(db),

  // This app uses nothing of what follows.
  getFilterContents: contentsOfFilter,
  getSpecialContentsForAssignments: contentsOfFilter,
};
