import { YorpUtils } from '../device/YorpUtils';
import type { EntityListItem, EntityRecord } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import { UuidGenerator } from '../utils/UuidGenerator';

/**
 * Offline a template is the answer that was kept, with the same keys every time: two new records would be one. So each
 * gets keys of its own, and what pointed to the old ones points to the new.
 */
function withNewKeys<T extends EntityRecord>(records: readonly T[]): T[] {
  const keys = new Map<unknown, string>();
  for (const { PrimaryKey } of records) if (PrimaryKey) keys.set(PrimaryKey, UuidGenerator.generateUUID());
  return records.map((record) => {
    const columns = Object.entries(record).map(([column, value]) => [column, keys.get(value) ?? value]);
    return {
      ...Object.fromEntries(columns),
      PrimaryKey: keys.get(record.PrimaryKey) ?? UuidGenerator.generateUUID(),
    };
  });
}

/** Records of one template belong together: an empty "ServiceLineID" is the key of the template's service line. */
function link(list: readonly EntityListItem[]): EntityListItem[] {
  const keys = new Map<string, unknown>();
  for (const { TableID, Value } of list) {
    const column = `${YorpUtils.getTableNameFromTableId(TableID)}ID`;
    if (!keys.has(column)) keys.set(column, Value.PrimaryKey);
  }
  return list.map(({ TableID, Value }) => {
    const links = Object.entries(Value).filter(
      ([column, value]) =>
        keys.has(column) && StringUtils.isNullOrEmpty(value) && keys.get(column) !== Value.PrimaryKey,
    );
    return {
      TableID,
      Value: { ...Value, ...Object.fromEntries(links.map(([column]) => [column, keys.get(column)])) },
    };
  });
}

/** Makes a record out of the template that the server or the cache gave for it. */
export const EntityDefaultValues = {
  updateSingleEntityDefaultValues: <T extends EntityRecord>(template: T): T =>
    withNewKeys([template])[0] ?? template,

  updateMultipleEntityDefaultValues(list: readonly EntityListItem[]): EntityListItem[] {
    const values = withNewKeys(list.map(({ Value }) => Value));
    return list.map(({ TableID, Value }, index) => ({ TableID, Value: values[index] ?? Value }));
  },

  updateServiceAssignmentValues: link,
  updateServiceOrderHeadValues: link,
  updateServiceLineValues: link,
};
