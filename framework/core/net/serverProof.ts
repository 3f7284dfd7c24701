import { needsProof, ServerError } from '../errors';
import type { RequestOptions, ServerResponse } from '../types';
import { serverOf } from './serverAddress';

/** What a question to a server needs to know of the request that led to it. */
export type Asked = Pick<RequestOptions, 'endpointUrl' | 'zelk'>;

/**
 * What came of the question. A 401 is no proof, since a network may have answered, but it is handed on: the credentials may
 * have to be renewed.
 */
export type Word = 'THERE' | 'NOT_THERE' | { readonly unauthorized: ServerResponse };

let question: (asked: Asked) => Promise<Word> = async () => 'THERE';
/** Server address → the question that is on its way. */
const open = new Map<string | undefined, Promise<Word>>();

/**
 * A network that wants a sign-in of its own answers for every server, with an empty answer or a page of any status. Those
 * therefore count only once their server has answered a question in a form that no page has.
 */
export const serverProof = {
  /** Registers the question. It must not reject. */
  register(own: typeof question): void {
    question = own;
  },

  /** Asks the server. All who ask meanwhile share one question. */
  ask(asked: Asked): Promise<Word> {
    const server = serverOf(asked.endpointUrl);
    const word = open.get(server) ?? question(asked).finally(() => open.delete(server));
    open.set(server, word);
    return word;
  },
  /** Whether the server itself answers just now. */
  isThere: async (asked: Asked): Promise<boolean> => (await serverProof.ask(asked)) === 'THERE',

  /**
   * Sends a request. An error that may be a network's page counts as the server's own if the server is there before and
   * after it: the network may have opened since, and the next answer is another one. Only a read is sent again for that,
   * at most `tries` times in all.
   */
  async hear<T>(options: RequestOptions, send: () => Promise<T>, tries = 2): Promise<T> {
    const { type = 'GET', zelk } = options;
    for (let left = type === 'GET' ? tries : 1; ; left--) {
      try {
        return await send();
      } catch (error) {
        if (!needsProof(error) || zelk?.isProof || !(await serverProof.isThere(options))) throw error;
        if (left <= 1) throw new ServerError(error.message, { ...error.data, isProven: true });
      }
    }
  },
};
