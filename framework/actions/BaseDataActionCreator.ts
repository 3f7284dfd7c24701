import { BaseDataAPI } from '../api/BaseDataAPI';
import type { GenericBaseDataType } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { application } from '../common/facts/application';
import type { DialogTable } from '../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { BaseDataService } from '../services/basedata/BaseDataService';
import { indexMemory, ProductTableIndexes } from '../services/basedata/indexMemory';
import { BaseDataStore } from '../stores/BaseDataStore';
import type { ListQuery } from '../stores/basedata/listQueries';
import { announce } from './announce';

const NAME = 'BaseDataActionCreator';

/** These tables anew, with the indexes that went with the old ones. */
async function reloadTables(tableIds: readonly string[]): Promise<void> {
  await BaseDataService.reloadPartialAwaited(tableIds);
  const known = new Set(indexMemory.retrieveIndices().map(({ indices }) => indices[0]?.name));
  for (const index of ProductTableIndexes)
    if (!known.has(index.indices[0]?.name)) indexMemory.addIndex(index);
  await BaseDataDbService.createMultipleIndices(indexMemory.retrieveIndices());
}

/** Also when it is not there. */
const isEmpty = async (table: string): Promise<boolean> =>
  !(await BaseDataDbService.isTableExist(table)) ||
  !(await BaseDataDbService.query(`SELECT 1 FROM ${table} LIMIT 1`)).length;

/** The browse screens of the base data, and the tables that are left for after the first start. */
export const BaseDataActionCreator = {
  /** The rows of the browse screen that is open. */
  async fetchSelectQuery({ sql, values }: ListQuery, pageNumber = 1): Promise<void> {
    const baseDataType = BaseDataStore.getCurrentBaseDataType();
    if (!baseDataType) return;
    dispatch('FETCH_SELECTQUERY');
    await announce(
      `${NAME} - fetchSelectQuery`,
      () => BaseDataDbService.query(sql, values),
      (queryData) => dispatch('FETCH_SELECTQUERY_DONE', { baseDataType, queryData, pageNumber }),
      (error) => dispatch('FETCH_SELECTQUERY_FAILED', { error }),
    );
  },
  async filterBaseDataListContent(filterString: string): Promise<void> {
    if (StringUtils.equalsIgnoreCase(BaseDataStore.getSearchString(), filterString)) return;
    dispatch('FILTER_BASEDATA_LIST_CONTENT', { filterString });
    const baseDataType = BaseDataStore.getCurrentBaseDataType();
    if (!baseDataType) return;
    const query = BaseDataStore.getBaseDataListSelectQuery({ baseDataType, searchString: filterString });
    await BaseDataActionCreator.fetchSelectQuery(query);
  },
  selectItem: (item: EntityRecord | null): void => dispatch('SELECT_ITEM', { item }),
  updateFilterSearchBarVisibility: (isVisible: boolean): void =>
    dispatch('UPDATE_SEARCH_VISIBILITY', { isVisible }),
  blurBaseDataSearchBar: (): void => dispatch('BLUR_SEARCH_BASEDATA'),
  /** The technician wants the tables of an empty list anew, or its search ended. */
  refreshBaseData: (): void => dispatch('EMPTY_MESSAGE_REFRESH_BASEDATA'),
  resetSearch: (): void => dispatch('EMPTY_MESSAGE_RESET_SEARCH_BASEDATA'),

  /** A record with its sub-tables, for the detail form. `mainTable` carries the record's primary key. */
  fetchAllEntity: (mainTable: DialogTable, subTables: readonly DialogTable[]): Promise<void> =>
    announce(
      `${NAME} - fetchAllEntity`,
      () => BaseDataDbService.fetchAllEntityFromDB(mainTable, subTables),
      (entities) => dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData: withoutMissing(entities) }),
      (error) => dispatch('FETCH_ALL_BASEDATA_ENTITY_FAILED', { error }),
    ),
  /** `controlName` tells the list whose rows these are. */
  fetchChildListBaseData: (
    controlName: string,
    statement: string,
    values: ListQuery['values'] = [],
  ): Promise<void> =>
    announce(
      `${NAME} - fetchChildListBaseData`,
      () => BaseDataDbService.query(statement, values),
      (queryData) => dispatch('FETCH_CHILD_LIST_BASEDATA_DONE', { controlName, queryData }),
      (error) => dispatch('FETCH_CHILD_LIST_BASEDATA_FAILED', { error }),
    ),

  getWarehouseList: (): Promise<void> =>
    announce(`${NAME} - getWarehouseList`, BaseDataAPI.getWarehouseList, (warehouses) =>
      dispatch('FETCH_WAREHOUSE_LIST_DONE', warehouses),
    ),
  getServiceFacilityList: (): Promise<void> =>
    announce(`${NAME} - getServiceFacilityList`, BaseDataAPI.getServiceFacilityList, (facilities) =>
      dispatch('FETCH_SERVICEFACILITY_LIST_DONE', facilities),
    ),

  /** Once: afterwards the first of these tables has rows. */
  async fetchDeferredBaseData(): Promise<void> {
    const failed = (error: unknown): void => dispatch('FETCH_DEFERRED_BASEDATA_FAILED', { error });
    let tableIDs: readonly string[] = [];
    await announce(
      `${NAME} - fetchDeferredBaseData`,
      async () => {
        const deferred = Object.entries((await BaseDataService.fetchDeferredTableId(application.id)) ?? {});
        const [first] = deferred;
        if (first && (await isEmpty(first[0]))) tableIDs = deferred.map(([, id]) => id);
      },
      () => undefined,
      failed,
    );
    if (!tableIDs.length) return;
    dispatch('FETCH_DEFERRED_BASEDATA', { tableIDs });
    await announce(
      `${NAME} - fetchDeferredBaseData`,
      () => reloadTables(tableIDs),
      () => dispatch('FETCH_DEFERRED_BASEDATA_DONE'),
      failed,
    );
  },
  /** The tables of a browse screen anew. */
  async reloadTableData(baseDataType: GenericBaseDataType, tableIDs: readonly string[]): Promise<void> {
    dispatch('RELOAD_TABLEDATA', { baseDataType, tableIDs });
    await announceReload(baseDataType, () => reloadTables(tableIDs));
  },
  /** Only what has changed in them. */
  async reloadDeltaUpdateByTableIds(
    baseDataType: GenericBaseDataType,
    tableIDs: readonly string[],
  ): Promise<void> {
    dispatch('RELOAD_TABLEDATA', { baseDataType, tableIDs });
    await announceReload(baseDataType, () =>
      BaseDataService.reloadDeltaUpdateByTableIds(application.id, tableIDs),
    );
  },
};

const announceReload = (baseDataType: GenericBaseDataType, reload: () => Promise<void>): Promise<void> =>
  announce(
    `${NAME} - reload of ${baseDataType}`,
    reload,
    () => dispatch('RELOAD_TABLEDATA_DONE', { baseDataType }),
    (error) => dispatch('RELOAD_TABLEDATA_FAILED', { baseDataType, error }),
  );

const withoutMissing = (entities: Readonly<Record<string, EntityRecord | null>>): EntityMap =>
  Object.fromEntries(Object.entries(entities).flatMap(([name, record]) => (record ? [[name, record]] : [])));
