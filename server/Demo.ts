import type { Context, Hono } from 'hono';
import type { Tokens } from './access/Tokens';
import type { Clock } from './clock';
import type { Failure, Failures } from './failures/Failures';
import type { Store } from './store/Store';
import type { StoredRecord } from './store/Table';
import type { Switchboard, Switches } from './switches/Switchboard';
import type { BackOffice } from './writes/BackOffice';
import type { ServerTransactions } from './writes/ServerTransactions';

/** What all resources of the demo servers share. */
export interface Demo {
  readonly clock: Clock;
  readonly store: Store;
  readonly failures: Failures;
  readonly transactions: ServerTransactions;
  readonly backOffice: BackOffice;
  readonly tokens: Tokens;
  readonly switchboard: Switchboard;
  /** The password that all demo users share. */
  readonly password: string;
  newId(): string;
  /** Switches features, settings and rights, and brings forms and records in line with the features. */
  switchTo(switches: Switches): void;
}

export interface Env {
  Bindings: { failure?: Failure };
  Variables: { user: StoredRecord };
}
export type Call = Context<Env>;
/** A group of resources puts its routes on the server that it belongs to. */
export type Resources = (server: Hono<Env>, demo: Demo) => void;
