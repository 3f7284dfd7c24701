import { storedJson } from '../../common/storage/LocalStore';
import { environment } from '../../core/environment';

/** When the last new version of an assignment or element was confirmed, by id, in epoch ms; 0: a list tells of one since. */
const confirmedAt = storedJson<Readonly<Record<string, number>>>('KEY_CONFIRMED_NEW_VERSIONS', {});

/**
 * New versions of work that the technician has confirmed on this device. The office's records go on telling of them until
 * they are read anew.
 */
export const confirmedVersions = {
  has: (workId: string): boolean => workId.toUpperCase() in confirmedAt.get(),

  /** Notes a confirmation as it is given, and again as it arrives: until then the office tells of the same version. */
  note: (workId: string): void =>
    confirmedAt.set({ ...confirmedAt.get(), [workId.toUpperCase()]: environment.now() }),

  /**
   * Hears that a list of the office's tells of a new version. When that was asked for after the last confirmation, it may be
   * still another one, or the list lags behind the records.
   */
  hear(workId: string, askedAt: number): void {
    const known = confirmedAt.get();
    const id = workId.toUpperCase();
    if (askedAt > (known[id] ?? Number.POSITIVE_INFINITY)) confirmedAt.set({ ...known, [id]: 0 });
  },
  isToldAgain: (workId: string): boolean => confirmedAt.get()[workId.toUpperCase()] === 0,
};
