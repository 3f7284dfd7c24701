import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import type { GenericBaseDataType } from 'tavrin-common/common/constants';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';

/** Loads tables of a browse screen anew, or only what has changed in them. Its list shows how that stands. */
export const reloadTables = (type: GenericBaseDataType, tableIds: readonly string[]) =>
  BaseDataLoadingLocalStorage.retrieveDeltaUpdateSettingStorage()
    ? BaseDataActionCreator.reloadDeltaUpdateByTableIds(type, tableIds)
    : BaseDataActionCreator.reloadTableData(type, tableIds);
