import { BaseDataAPI } from '../api/BaseDataAPI';
import type { GenericBaseDataType } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { application } from '../common/facts/application';
import type { DialogTable } from '../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { zelk } from '../core/zelk';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { BaseDataService } from '../services/basedata/BaseDataService';
import { BaseDataStore } from '../stores/BaseDataStore';
import type { ListQuery } from '../stores/basedata/listQueries';
import { announce, type Outcome } from './announce';
import { openRecord } from './entities/openRecord';

const NAME = 'BaseDataActionCreator';
const NOTHING_TO_DO = { ok: true, result: undefined } as const;

/** A table that is not there is empty too. */
const isEmpty = async (table: string): Promise<boolean> =>
  !(await BaseDataDbService.isTableExist(table)) ||
  !(await BaseDataDbService.query(`SELECT 1 FROM ${table} LIMIT 1`)).length;

async function missingDeferredTableIds(): Promise<readonly string[]> {
  const deferred = Object.entries((await BaseDataService.fetchDeferredTableId(application.id)) ?? {});
  const ids = deferred.map(([, id]) => id);
  const outdated = await zelk.staticData.outdatedTableIds();
  const [first] = deferred;
  const isMissing = first !== undefined && (outdated.includes(first[1]) || (await isEmpty(first[0])));
  return isMissing ? ids : [];
}

/** The actions that tell the stores how a load of tables has ended. */
const outcomes = {
  fetchDeferredBaseDataDone: (): void => dispatch('FETCH_DEFERRED_BASEDATA_DONE'),
  fetchDeferredBaseDataFailed: (error: unknown): void =>
    dispatch('FETCH_DEFERRED_BASEDATA_FAILED', { error }),
  reloadTableDataDone: (baseDataType: GenericBaseDataType): void =>
    dispatch('RELOAD_TABLEDATA_DONE', { baseDataType }),
  reloadTableDataFailed: (baseDataType: GenericBaseDataType, error: unknown): void =>
    dispatch('RELOAD_TABLEDATA_FAILED', { baseDataType, error }),
};

/** The browse screens of the base data, and the tables that are left for after the first start. */
export const BaseDataActionCreator = {
  ...outcomes,
  /** Reads rows for the browse screen that is open; none when no such screen is. */
  async fetchSelectQuery(
    { sql, values }: ListQuery,
    pageNumber = 1,
  ): Promise<Outcome<readonly EntityRecord[]>> {
    const baseDataType = BaseDataStore.getCurrentBaseDataType();
    if (!baseDataType) return { ok: true, result: [] };
    dispatch('FETCH_SELECTQUERY', { pageNumber });
    return announce(
      `${NAME} - fetchSelectQuery`,
      () => BaseDataDbService.query(sql, values),
      (queryData) => dispatch('FETCH_SELECTQUERY_DONE', { baseDataType, queryData, pageNumber }),
      (error) => dispatch('FETCH_SELECTQUERY_FAILED', { error }),
    );
  },
  /** Searches the open browse screen. The result is undefined when there was nothing new to search for. */
  async filterBaseDataListContent(
    filterString: string,
  ): Promise<Outcome<readonly EntityRecord[] | undefined>> {
    if (StringUtils.equalsIgnoreCase(BaseDataStore.getSearchString(), filterString)) return NOTHING_TO_DO;
    dispatch('FILTER_BASEDATA_LIST_CONTENT', { filterString });
    const baseDataType = BaseDataStore.getCurrentBaseDataType();
    if (!baseDataType) return NOTHING_TO_DO;
    const query = BaseDataStore.getBaseDataListSelectQuery({ baseDataType, searchString: filterString });
    return BaseDataActionCreator.fetchSelectQuery(query);
  },
  selectItem: (item: EntityRecord | null): void => dispatch('SELECT_ITEM', { item }),
  updateFilterSearchBarVisibility: (isVisible: boolean): void =>
    dispatch('UPDATE_SEARCH_VISIBILITY', { isVisible }),
  blurBaseDataSearchBar: (): void => dispatch('BLUR_SEARCH_BASEDATA'),
  /** The technician wants the tables of an empty list anew, or its search ended. */
  refreshBaseData: (): void => dispatch('EMPTY_MESSAGE_REFRESH_BASEDATA'),
  resetSearch: (): void => dispatch('EMPTY_MESSAGE_RESET_SEARCH_BASEDATA'),

  /** A record with its sub-tables, for the detail form. `mainTable` carries the record's primary key. */
  fetchAllEntity: (mainTable: DialogTable, subTables: readonly DialogTable[]) =>
    openRecord.announce({
      what: `${NAME} - fetchAllEntity`,
      work: () => BaseDataDbService.fetchAllEntityFromDB(mainTable, subTables),
      done: (entities) =>
        dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData: withoutMissing(entities) }),
      failed: (error) => dispatch('FETCH_ALL_BASEDATA_ENTITY_FAILED', { error }),
    }),
  /** `controlName` tells the list whose rows these are. */
  fetchChildListBaseData: (controlName: string, statement: string, values: ListQuery['values'] = []) =>
    announce(
      `${NAME} - fetchChildListBaseData`,
      () => BaseDataDbService.query(statement, values),
      (queryData) => dispatch('FETCH_CHILD_LIST_BASEDATA_DONE', { controlName, queryData }),
      (error) => dispatch('FETCH_CHILD_LIST_BASEDATA_FAILED', { error }),
    ),

  getWarehouseList: () =>
    announce(
      `${NAME} - getWarehouseList`,
      BaseDataAPI.getWarehouseList,
      (warehouses) => dispatch('FETCH_WAREHOUSE_LIST_DONE', warehouses),
      (error) => dispatch('FETCH_WAREHOUSE_LIST_FAILED', { error }),
    ),
  getServiceFacilityList: () =>
    announce(
      `${NAME} - getServiceFacilityList`,
      BaseDataAPI.getServiceFacilityList,
      (facilities) => dispatch('FETCH_SERVICEFACILITY_LIST_DONE', facilities),
      (error) => dispatch('FETCH_SERVICEFACILITY_LIST_FAILED', { error }),
    ),

  /** Loads the tables that were left for later, once: afterwards the first of them has rows. */
  async fetchDeferredBaseData(): Promise<Outcome> {
    const what = `${NAME} - fetchDeferredBaseData`;
    const { fetchDeferredBaseDataDone: done, fetchDeferredBaseDataFailed: failed } = outcomes;
    const missing = await announce(what, missingDeferredTableIds, undefined, failed);
    if (!missing.ok) return missing;
    const tableIDs = missing.result;
    if (!tableIDs.length) return NOTHING_TO_DO;
    dispatch('FETCH_DEFERRED_BASEDATA', { tableIDs });
    return announce(what, () => BaseDataService.reloadPartialAwaited(tableIDs), done, failed);
  },
  /** The tables of a browse screen anew. */
  reloadTableData(baseDataType: GenericBaseDataType, tableIDs: readonly string[]): Promise<Outcome> {
    dispatch('RELOAD_TABLEDATA', { baseDataType, tableIDs });
    return announceReload(baseDataType, () => BaseDataService.reloadPartialAwaited(tableIDs));
  },
  /** Loads only what has changed in the tables of a browse screen. */
  reloadDeltaUpdateByTableIds(
    baseDataType: GenericBaseDataType,
    tableIDs: readonly string[],
  ): Promise<Outcome> {
    dispatch('RELOAD_TABLEDATA', { baseDataType, tableIDs });
    return announceReload(baseDataType, () =>
      BaseDataService.reloadDeltaUpdateByTableIds(application.id, tableIDs),
    );
  },
};

const announceReload = (baseDataType: GenericBaseDataType, reload: () => Promise<void>) =>
  announce(
    `${NAME} - reload of ${baseDataType}`,
    reload,
    () => outcomes.reloadTableDataDone(baseDataType),
    (error) => outcomes.reloadTableDataFailed(baseDataType, error),
  );

const withoutMissing = (entities: Readonly<Record<string, EntityRecord | null>>): EntityMap =>
  Object.fromEntries(Object.entries(entities).flatMap(([name, record]) => (record ? [[name, record]] : [])));
