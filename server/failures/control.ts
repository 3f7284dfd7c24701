/*
 * Lets requests order failures, set switches, release transactions, revoke tokens and change or
 * reset records. The handlers keep no state of their own: they act on the objects passed in, so
 * the effect lasts for later requests.
 */
import type { Resources } from '../Demo';
import { bodyOf, isFields, parameter, recordListOf } from '../http/input';
import { Refusal } from '../http/Refusal';
import { readSwitches } from '../switches/readSwitches';
import type { Failure, FailureRule } from './Failures';

/**
 * The type demands an entry for each kind of `Failure`, so a new kind does not compile until it is
 * added here. The union itself cannot be asked at run time.
 */
const kinds: Readonly<Record<Failure['kind'], true>> = {
  unreachable: true,
  answerLost: true,
  otherAnswer: true,
  page: true,
  refused: true,
  error: true,
  slow: true,
  transactionFailed: true,
  transactionPending: true,
  transactionSlow: true,
  backOfficeFailed: true,
};

/**
 * `Object.hasOwn` keeps inherited names such as `toString` from passing as kinds.
 */
const isRule = (value: unknown): value is FailureRule =>
  isFields(value) && isFields(value.failure) && Object.hasOwn(kinds, String(value.failure.kind));

/** The addresses by which tests in a browser steer the servers. Tests in the same process call the same objects directly. */
export const control: Resources = (server, { store, failures, transactions, tokens, switchTo }) => {
  server.post('/failures', async (c) => {
    const rule = await bodyOf(c);
    if (!isRule(rule)) throw new Refusal(400, 'The body is no rule for a failure');
    failures.order(rule);
    return c.json({});
  });
  server.post('/recover', (c) => {
    failures.clear();
    return c.json({});
  });
  server.post('/switches', async (c) => {
    switchTo(readSwitches(await bodyOf(c)));
    return c.json({});
  });
  server.post('/release', (c) => {
    transactions.release();
    return c.json({});
  });
  server.post('/revoke', (c) => {
    tokens.revokeAll();
    return c.json({});
  });
  server.post('/reset', (c) => {
    failures.clear();
    store.reset();
    return c.json({});
  });
  /** Stores records as if the back office had changed them. */
  server.post('/records', async (c) => {
    // The whole list is checked before the first save, so one bad entry leaves the tables
    // unchanged.
    for (const { table, record } of await recordListOf(c, store)) table.save(record);
    return c.json({});
  });
  server.get('/records', (c) => c.json(store.find(parameter(c, 'table') ?? '')?.all() ?? []));
};
