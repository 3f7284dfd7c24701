import { constants } from '../constants';
import { ZelkError } from '../errors';
import { logger } from '../log/logger';
import { serverAddress } from '../net/serverAddress';
import { addEvent } from '../queue/addEvent';
import type { FileInformation, QmEvent, RequestOptions } from '../types';
import { entityRequest } from './entityRequests';

const { eventType } = constants.queue;

/** Queues a change and gives its event's id. When the promise resolves, the change is stored and can't be lost. */
export type Write = (
  options: RequestOptions,
  queueId: string,
  /** A queue that must be empty before this change is sent. */
  dependedQueueId?: string,
  fileDescription?: FileInformation | null,
) => Promise<string>;

const queued =
  (type: QmEvent['type']): Write =>
  async (options, queueId, dependedQueueId = '', fileInformation = null) => {
    if (!queueId) throw new ZelkError(`${options.urlResource} needs a queue`);
    if (options.endpointUrl !== undefined) serverAddress(options.endpointUrl); // refuses what is no address
    const method = type === eventType.delete ? 'DELETE' : 'POST';
    const { carries = [], replaces, ...marks } = options.zelk ?? {};
    const headers = withoutCredentials(options.headers);
    const ajaxOptions: RequestOptions = { type: method, ...options, headers, zelk: options.zelk && marks };
    return addEvent({ type, queueId, dependedQueueId, fileInformation, ajaxOptions, carries }, replaces);
  };

/** Leaves the Authorization header out: the one that holds when the request is sent is put in then. */
function withoutCredentials(headers: RequestOptions['headers'] = {}): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization'),
  );
}

export const create = queued(eventType.create);
export const update = queued(eventType.update);

/** Queues a removal. Its address must have the form "/Entity/Remove?EntityID=...". */
export const remove: Write = async (options, ...rest) => {
  const path = options.urlResource.split('?')[0];
  const request = entityRequest({ urlResource: options.urlResource });
  if (!request || path !== `/${request.entity}/Remove`)
    throw new ZelkError('Not a valid Tavrin Core delete url');
  return queued(eventType.delete)(options, ...rest);
};

const withoutAffectingCache =
  (name: string, write: Write): Write =>
  (options, ...rest) => {
    logger.debug(
      `[DEPRECATION NOTICE] ${name}WithoutAffectingCache() has been replaced by calling ${name}() with options.zelk.cache = false.`,
    );
    return write({ ...options, zelk: { ...options.zelk, cache: false } }, ...rest);
  };

export const webapi = {
  createWithoutAffectingCache: withoutAffectingCache('create', create),
  updateWithoutAffectingCache: withoutAffectingCache('update', update),
};
