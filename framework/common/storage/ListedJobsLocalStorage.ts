import { LocalStore, type Stored, storedById, storedJson } from './LocalStore';

/** When and where a job takes place, as the agenda's list tells it. */
export interface Plan {
  readonly start: string;
  readonly finish: string;
  readonly address: string;
}

/** A job as the agenda's list names it. */
export interface ListedJob {
  readonly assignmentId: string;
  readonly elementId: string;
  readonly orderNumber: string;
  readonly operationNumber: string;
  readonly description?: string;
  readonly plan?: Plan;
  /**
   * The plan that its card showed before the office made a new one, until the technician has confirmed that; null where this
   * device has never shown another.
   */
  readonly planBefore?: Plan | null | undefined;
  /** When the server was last asked for an agenda that had it, in epoch ms. */
  readonly listedAt?: number;
}

const PREFIX = 'KEY_LISTED_JOBS_';

/**
 * The jobs of a technician's agenda, and those that have left it while something waits for them. What waits names only
 * its job, so nothing else tells then whose work that was and how it is called.
 */
export const ListedJobsLocalStorage = {
  ofUser: storedById(PREFIX, (key): Stored<readonly ListedJob[]> => storedJson(key, [])),
  keys: (): string[] => LocalStore.keys(PREFIX),
};
