import { database } from '../database/database';
import { rowsOf } from '../database/rows';
import type { Carried } from '../types';
import { keptOutcomes } from './outcomes';
import { unsentChanges } from './unsentChanges';

/** An event, or its outcome, as far as its records need to know it. */
export interface Carrier {
  readonly eventId: string;
  readonly carries: readonly Carried[];
  /** Why it rests; '' for an event that is on its way, and for an outcome. */
  readonly stoppedBy: '' | 'REFUSED' | 'TIMED_OUT';
  /** Why it has rested last, also while it is sent again. */
  readonly lastStop: Carrier['stoppedBy'];
}

const EVENTS = `SELECT eventId, iif(json_valid(carries), carries, '[]') AS carries,
  CASE state WHEN 'WAITING' THEN '' WHEN 'STOPPED' THEN stoppedBy ELSE 'REFUSED' END AS stoppedBy,
  QueueEvent.stoppedBy AS lastStop
  FROM QueueEvent WHERE owner = ?`;

/** All events and kept outcomes of an owner at one moment; undefined while some may lie aside from a rebuild. */
export async function readCarriers(owner: string): Promise<readonly Carrier[] | undefined> {
  if (unsentChanges.lieAside()) return undefined;
  return database().transaction(async (tx) => {
    type Row = Omit<Carrier, 'carries'> & { carries: string };
    const events = rowsOf<Row>(await tx.run(EVENTS, [owner]));
    const outcomes = await keptOutcomes(owner, tx);
    return [
      ...events.map(
        (row): Carrier => ({ ...row, eventId: String(row.eventId), carries: JSON.parse(row.carries) }),
      ),
      ...outcomes.map(
        ({ event }): Carrier => ({
          eventId: event.eventId,
          carries: event.carries,
          stoppedBy: '',
          lastStop: '',
        }),
      ),
    ];
  });
}
