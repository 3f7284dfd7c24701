import { HuxNotebookTableIDs } from '../constants';
import { DateUtils } from '../dates/DateUtils';
import type { EntityMap } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import {
  convertIfColumnNameIsPrimaryKey,
  convertMapToEntityAll,
  mergeEntityMaps,
  mergeOnlyExistingPropertiesOfReferenceMap,
} from './entityMaps';
import { getMergedFilterRow, mergeEntityToFilterLayoutAndContent } from './mergeRows';
import { arrivalOf } from './receipt';
import { prepareEntityForCache, prepareEntityForCacheNoStatusOverride } from './uploadRecords';

const NOTEBOOKS: ReadonlySet<string> = new Set(Object.entries(HuxNotebookTableIDs).flat());

export const EntityUtils = {
  mergeEntityToFilterLayoutAndContent,

  /**
   * Whether the table, given by name or id, is a notebook of the other application; always false for tables of this
   * application.
   */
  isHuxNotebook: (table: string): boolean => NOTEBOOKS.has(table) || NOTEBOOKS.has(table.toUpperCase()),

  /** Order lines say with their internal status that they are on their way. Changes the records given. */
  overrideEntitiesOnSubmit(entities: EntityMap, mainTableName: string): void {
    const line = entities[arrivalOf(mainTableName) ?? ''];
    if (!line) return;
    const hasNothing = mainTableName === 'DistributionOrderLine' && Number(line.ReportQuantity ?? 0) === 0;
    line.InternalStatus = hasNothing ? 20 : 10;
    if (StringUtils.isNullOrEmptyOrNULLString(line.TransactionDATE))
      line.TransactionDATE = DateUtils.nowToEpochTime();
  },

  // This app uses nothing of what follows.
  prepareEntityForCache,
  prepareEntityForCacheNoStatusOverride,
  mergeEntityMaps,
  mergeOnlyExistingPropertiesOfReferenceMap,
  convertMapToEntityAll,
  convertIfColumnNameIsPrimaryKey,
  getMergedFilterRow,
  deepClone: <T>(value: T): T => structuredClone(value),
};
