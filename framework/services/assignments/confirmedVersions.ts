import { storedJson } from '../../common/storage/LocalStore';
import { environment } from '../../core/environment';

/** When the last new version of an assignment or element was confirmed, by id, in epoch ms. */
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

  /** Hears that the office tells of a new version. When it was asked after the last confirmation, that is still another one. */
  hear(workId: string, askedAt: number): void {
    const { [workId.toUpperCase()]: last = Number.POSITIVE_INFINITY, ...others } = confirmedAt.get();
    if (askedAt > last) confirmedAt.set(others);
  },
};
