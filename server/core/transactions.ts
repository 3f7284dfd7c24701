/*
 * Lets a client poll a transaction it has sent by its TransactionID; an id that poll doesn't know
 * gives a 404.
 */
import type { Resources } from '../Demo';
import { requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';

export const transactions: Resources = (server, demo) => {
  server.get('/Transaction', (c) => {
    const state = demo.transactions.poll(requiredParameter(c, 'TransactionID'));
    if (!state) throw new Refusal(404, 'There is no such transaction');
    return c.json(state);
  });
};
