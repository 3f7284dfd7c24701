// What all parts of the download share. A part goes on after a failure, so that the device gets as much as it can, and
// resolves with whether it has got everything.
import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import type { ReadMode } from '../core/types';
import { isRefusedForGood } from '../services/assignments/requireAll';

/** A kept answer counts only when this download has read it. */
export const FROM_SERVER: ReadMode = 'TAKE_ALONG';
export const SIDE_BY_SIDE = 5;

/** Says whether the work has succeeded. It fails by rejecting, which is logged, or by giving false. */
export async function succeeds(what: string, work: () => Promise<unknown>): Promise<boolean> {
  try {
    return (await work()) !== false;
  } catch (error) {
    LoggerUtils.logZelkError(what, error);
    return false;
  }
}

/** Waits for the work. What the server refuses for good cannot be missed, and is no failure. */
const given = (work: Promise<unknown>): Promise<unknown> =>
  work.catch((error: unknown) => {
    if (!isRefusedForGood(error)) throw error;
  });

interface Work<Row> {
  /** Heads the log lines of failures. */
  readonly name: string;
  /** Gives the rows to run side by side, and takes them off the work list. */
  take(): Promise<readonly Row[] | undefined>;
  run(row: Row): Promise<unknown>;
}

/**
 * Runs rows until none is left; one that fails is not tried again. It gives up when the work list itself fails, and when
 * the server has gone: every further row would wait out its time limit.
 */
export function drain<Row>({ name, take, run }: Work<Row>): Promise<boolean> {
  return succeeds(`[${name} - take]`, async () => {
    let isComplete = true;
    for (let rows = await take(); rows?.length; rows = await take()) {
      const ends = await Promise.all(rows.map((row) => succeeds(`[${name} - run]`, () => given(run(row)))));
      isComplete &&= ends.every(Boolean);
      if (!isComplete && !ZelkUtils.isServerUsable()) break;
    }
    return isComplete;
  });
}

/** Runs rows that no table holds, that many at a time. */
export function forAll<Row>(
  name: string,
  rows: readonly Row[],
  run: Work<Row>['run'],
  atATime = SIDE_BY_SIDE,
): Promise<boolean> {
  const left = [...rows];
  return drain({ name, take: async () => left.splice(0, atATime), run });
}

/** Gives the rows after each has been marked. */
export async function marked<Row>(
  rows: readonly Row[] | undefined,
  mark: (row: Row) => Promise<void>,
): Promise<readonly Row[] | undefined> {
  await Promise.all(rows?.map(mark) ?? []);
  return rows;
}
