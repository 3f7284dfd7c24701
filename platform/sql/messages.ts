import type { SqlArguments, SqlOperation } from './engine';

/** What the page and its SQL worker say to each other. */
export type SqlRequest<Op extends SqlOperation = SqlOperation> = {
  [Each in Op]: { id: number; op: Each; name: string; args: SqlArguments<Each> };
}[Op];

/** The result of a request, or its error. An error loses its class on the way, so its code goes along. */
export type SqlAnswer = { id: number } & ({ value: unknown } | { error: string; code: number | undefined });

export type WorkerMessage =
  | { kind: 'answers'; answers: SqlAnswer[] }
  | { kind: 'waiting' } // another window holds the databases
  /** `lifeLock`: a lock that the worker holds as long as it lives. */
  | { kind: 'ready'; lifeLock: string }
  | { kind: 'failed'; message: string };
