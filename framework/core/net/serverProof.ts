import type { RequestOptions } from '../types';
import { serverOf } from './serverAddress';

/** What a question to a server needs to know of the request that led to it. */
export type Asked = Pick<RequestOptions, 'endpointUrl' | 'zelk'>;

let ask: (asked: Asked) => Promise<boolean> = async () => true;
/** Server address → the question that is on its way. */
const open = new Map<string | undefined, Promise<boolean>>();

/**
 * A network that wants a sign-in of its own answers for every server, often with an empty page and status 200. An empty
 * answer therefore counts only once its server has answered a question in a form that no page has.
 */
export const serverProof = {
  /** Registers the question. It must not reject. */
  register(question: typeof ask): void {
    ask = question;
  },

  /** Whether the server itself answers just now. All who ask meanwhile share one question. */
  isThere(asked: Asked): Promise<boolean> {
    const server = serverOf(asked.endpointUrl);
    const question = open.get(server) ?? ask(asked).finally(() => open.delete(server));
    open.set(server, question);
    return question;
  },
};
