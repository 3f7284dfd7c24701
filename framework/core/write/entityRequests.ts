import { isRecord } from '../isRecord';
import type { RequestOptions } from '../types';

type EntityRecord = Readonly<Record<string, unknown>>;
export interface EntityRequest {
  entity: string;
  id: string;
  /** The fields that the request carries. */
  record?: EntityRecord;
}

/** The one record that "/Entity/Operation" is about; requests of any other form concern no single one. */
export function entityRequest({ urlResource, data }: RequestOptions): EntityRequest | undefined {
  const [path = '', query] = urlResource.split('?');
  const [, entity, operation, ...more] = path.split('/');
  if (!entity || !operation || more.length) return undefined;
  const record = isRecord(data) ? data : undefined;
  const id = new URLSearchParams(query).get(`${entity}ID`) ?? record?.PrimaryKey;
  return id ? { entity, id: String(id), record } : undefined;
}
