import { ServerError } from '../../core/errors';
import { isRecord } from '../../core/isRecord';
import { isCoreServer, serverOf } from '../../core/net/serverAddress';
import type { Asked } from '../../core/net/serverProof';
import { zelk } from '../../core/zelk';
import { isDocumentSearch } from '../answerForms';
import { documentServer } from '../kabro/connection';
import { itemQuery } from '../kabro/queries';
import { confirmSignIn } from './confirmSignIn';
import { prepareRequest } from './prepareRequest';

/**
 * Asks a server what no page can answer: the core server about the user, the document server for a document. There is no
 * such question for any other server, nor does one get the user's credentials.
 */
export const proveServer = async (asked: Asked): Promise<boolean> =>
  isCoreServer(asked.endpointUrl) ? (await confirmSignIn()).is === 'ACCEPTED' : isDocumentServer(asked);

async function isDocumentServer({ endpointUrl, zelk: marks }: Asked): Promise<boolean> {
  try {
    if (serverOf(endpointUrl) !== serverOf((await documentServer()).url)) return false;
    await zelk.read(
      {
        endpointUrl,
        urlResource: '/api/items/search',
        data: { $query: itemQuery('0'), $offset: 0, $limit: 1 },
        headers: { 'Content-Type': 'text/plain', Accept: 'application/json' },
        zelk: {
          authType: marks?.authType,
          mode: 'WAIT_FOR_NETWORK',
          isProof: true,
          persistInCache: false,
          isWellFormed: isDocumentSearch,
        },
      },
      async (request, send) => send(await prepareRequest(request)),
    );
    return true;
  } catch (error) {
    return error instanceof ServerError && isRecord(error.data.body); // a refusal in its own words proves it, too
  }
}
