import { ServerError } from '../../core/errors';
import { isRecord } from '../../core/isRecord';
import { isCoreServer, serverOf } from '../../core/net/serverAddress';
import type { Asked, Word } from '../../core/net/serverProof';
import { UNAUTHORIZED } from '../../core/queue/request';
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
export const proveServer = async (asked: Asked): Promise<Word> => {
  if (!isCoreServer(asked.endpointUrl)) return askDocumentServer(asked);
  return (await confirmSignIn()).is === 'ACCEPTED' ? 'THERE' : 'NOT_THERE';
};

async function askDocumentServer({ endpointUrl, zelk: marks }: Asked): Promise<Word> {
  try {
    if (serverOf(endpointUrl) !== serverOf((await documentServer()).url)) return 'NOT_THERE';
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
    return 'THERE';
  } catch (error) {
    if (!(error instanceof ServerError)) return 'NOT_THERE';
    const { data: response } = error;
    if (isRecord(response.body)) return 'THERE'; // a refusal in its own words proves it, too
    return response.status === UNAUTHORIZED ? { unauthorized: response } : 'NOT_THERE';
  }
}
