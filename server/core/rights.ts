import type { Demo } from '../Demo';
import type { Fields, StoredRecord, Table } from '../store/Table';

/** A record as it is handed out: with what its reader may do with it. Who may not read it gets nothing. */
export function withRights({ switchboard }: Demo, { definition }: Table, record?: StoredRecord): Fields {
  if (!record || !switchboard.may('read', definition.name)) return {};
  return { SecurityCode: switchboard.securityCode(definition.name), ...record };
}
