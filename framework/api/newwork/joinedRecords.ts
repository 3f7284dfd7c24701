import { LoggerUtils } from '../../common/device/LoggerUtils';
import { mergeEntityMaps } from '../../common/entities/entityMaps';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';

/** The base data that lists show beside an assignment: the table, and the column that names its record. */
const JOINED = [
  ['Account', 'ServiceOrderHead', 'AccountID'],
  ['Contact', 'ServiceOrderHead', 'ContactID'],
  ['Equipment', 'ServiceAssignment', 'EquipmentID'],
  ['Product', 'ServiceAssignment', 'EquipmentProductID'],
  ['Service', 'ServiceAssignment', 'ServiceID'],
] as const;

async function read(table: string, key: unknown): Promise<EntityRecord | undefined> {
  if (!key || !(await BaseDataDbService.isTableExist(table))) return undefined;
  const sql = `SELECT * FROM ${table} WHERE ${table}.PrimaryKey = ? COLLATE NOCASE`;
  const [row] = await BaseDataDbService.query<EntityRecord>(sql, [String(key)]);
  return row;
}

/**
 * Adds customer, machine and service to the records of new work. They are shown until the server lists the work, and
 * never sent.
 */
export async function withJoinedRecords(entities: EntityMap): Promise<EntityMap> {
  const joined: EntityMap = {};
  const own = { ...entities };
  for (const [table, owner, column] of JOINED) {
    const record = await read(table, (entities[owner] as EntityRecord | undefined)?.[column]).catch(
      (error: unknown) => LoggerUtils.logZelkError(`[newwork] ${table} is not shown:`, error),
    );
    if (!record) continue;
    joined[table] = record;
    // A correction may have chosen another one since.
    const shown = entities[table]?.PrimaryKey;
    if (shown && !StringUtils.equalsIgnoreCase(String(shown), String(record.PrimaryKey))) delete own[table];
  }
  return mergeEntityMaps(joined, own);
}
