import { WebApiModes } from '../../common/constants';
import type { Carried, RequestOptions } from '../../core/types';
import { WebAPIExecutor } from '../WebAPIExecutor';
import { type About, queueRequest } from './queueRequest';

export type Query = Readonly<Record<string, unknown>>;

export const JSON_HEADERS = { Accept: 'application/json', 'Content-Type': 'application/json' } as const;

/** "/ServiceLine/Update/Remove?ServiceLineID=…", everything encoded. */
export function address(segments: readonly string[], query: Query = {}): string {
  const path = `/${segments.map(encodeURIComponent).join('/')}`;
  const pairs = Object.entries(query).map(
    ([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value ?? ''))}`,
  );
  return pairs.length ? `${path}?${pairs.join('&')}` : path;
}

/** The pending records that a write carries, as `queueAndMark` hands them to its `send`, and what is worked out as it leaves. */
export interface Carrying
  extends Pick<NonNullable<RequestOptions['zelk']>, 'whole' | 'reportsRest' | 'replacedUse'> {
  readonly carries?: readonly Carried[];
}

/** Where a change of an entity stands among the queued ones, and how its address goes on. */
export interface EntityWrite extends Carrying {
  readonly queueId: string;
  readonly dependedQueueId?: string;
  /** The kind of write; UPDATE when absent. */
  readonly mode?: WebApiModes;
  /** True: the change takes the place of its record's event that was refused or is not posted yet. */
  readonly isRetry?: boolean;
  readonly path?: readonly string[];
  readonly query?: Query;
  /** The request's headers, when they are not those of a JSON body. */
  readonly headers?: Readonly<Record<string, string>>;
  /** Says what a write is that carries no record. */
  readonly about?: About;
  /** True: what it orders is done anew each time, so that it is never repeated unasked. */
  readonly isOnce?: boolean;
}

export const isSave = (mode: WebApiModes | undefined): boolean =>
  mode === WebApiModes.SAVE || mode === WebApiModes.SAVE_WITHOUT_CACHE;

/** Queues a POST to these segments and gives the id of its event. */
export function queueWrite(segments: readonly string[], data: unknown, write: EntityWrite): Promise<string> {
  const {
    queueId,
    dependedQueueId,
    mode,
    isRetry,
    path = [],
    query,
    headers = JSON_HEADERS,
    carries,
    whole,
    reportsRest,
    replacedUse,
    about,
    isOnce,
  } = write;
  const options: RequestOptions = {
    urlResource: address([...segments, ...path], query),
    headers: { ...headers },
    data,
    ...(carries && { zelk: { carries, whole, reportsRest, replacedUse } }),
    ...(isOnce && { zelk: { isOnce } }),
  };
  if (about && !carries) return queueRequest(about, { queueId, dependedQueueId }, { options, isRetry, mode });
  const post = isRetry ? WebAPIExecutor.postRequestAsRetry : WebAPIExecutor.postRequest;
  return post(options, queueId, dependedQueueId, mode);
}
