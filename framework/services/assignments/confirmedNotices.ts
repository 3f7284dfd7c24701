import { storedJson } from '../../common/storage/LocalStore';
import { environment } from '../../core/environment';

/** When the last notice of an assignment or element was confirmed, by id, in epoch ms; 0: a list tells of a new version since. */
const confirmedAt = storedJson<Readonly<Record<string, number>>>('KEY_CONFIRMED_NEW_VERSIONS', {});

/**
 * Work of which the technician has confirmed on this device that the office has withdrawn it or planned it anew. The office's
 * records and lists go on telling of that until they are read anew.
 */
export const confirmedNotices = {
  has: (workId: string): boolean => workId.toUpperCase() in confirmedAt.get(),

  /** Notes a confirmation as it is given, and again as it arrives: until then the office tells the same. */
  note: (workId: string): void =>
    confirmedAt.set({ ...confirmedAt.get(), [workId.toUpperCase()]: environment.now() }),

  /**
   * Whether an answer of the office's, asked for at that time, cannot know of the last confirmation yet. One from the future
   * was noted by a clock that was set back, and says nothing.
   */
  isMissingIn(askedAt: number, workId: string): boolean {
    const time = confirmedAt.get()[workId.toUpperCase()] ?? 0;
    return time > 0 && askedAt <= time && time <= environment.now();
  },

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
