import { WebApiModes } from '../../common/constants';
import { resourceWithQuery } from '../../core/net/resource';
import type { RequestOptions } from '../../core/types';
import { WebAPIExecutor } from '../WebAPIExecutor';

export type Query = Readonly<Record<string, unknown>>;

export const JSON_HEADERS = { Accept: 'application/json', 'Content-Type': 'application/json' } as const;

/** "/ServiceLine/Update/Remove?ServiceLineID=…", everything encoded. */
export function address(segments: readonly string[], query: Query = {}): string {
  return resourceWithQuery({ urlResource: `/${segments.map(encodeURIComponent).join('/')}`, data: query });
}

/** Where a change of an entity stands among the queued ones, and how its address goes on. */
export interface EntityWrite {
  readonly queueId: string;
  readonly dependedQueueId?: string;
  /** UPDATE when absent. */
  readonly mode?: WebApiModes;
  /** The change takes the place of the queue's first one. */
  readonly isRetry?: boolean;
  readonly path?: readonly string[];
  readonly query?: Query;
}

export const isSave = (mode: WebApiModes | undefined): boolean =>
  mode === WebApiModes.SAVE || mode === WebApiModes.SAVE_WITHOUT_CACHE;

/** Queues a POST to these segments and gives the id of its event. */
export function queueWrite(segments: readonly string[], data: unknown, write: EntityWrite): Promise<string> {
  const { queueId, dependedQueueId, mode, isRetry, path = [], query } = write;
  const options: RequestOptions = {
    urlResource: address([...segments, ...path], query),
    headers: { ...JSON_HEADERS },
    data,
  };
  const post = isRetry ? WebAPIExecutor.postRequestAsRetry : WebAPIExecutor.postRequest;
  return post(options, queueId, dependedQueueId, mode);
}
