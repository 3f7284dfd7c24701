import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type AppActionHandlers, BaseStore } from '../dispatch/BaseStore';

/** Columns and ids of lists: the first tab that has one of them is meant. Without any it is the job's panel. */
export type PlaceInJob = readonly string[];
/** Stands in a place where something is to be added: the button for that stands beside no edit. */
export const TO_ADD = 'ADD';

export interface JobPlace {
  readonly assignmentId: string;
  readonly parentQueueId?: string;
  /** Where something is to be done, one after the other. */
  readonly places: readonly PlaceInJob[];
}
declare module '../dispatch/AppActionData' {
  interface AppActionData {
    SHOW_IN_JOB: JobPlace;
  }
}

/**
 * The place in a job to which a refusal leads. The open job goes there by itself; any other is opened by the agenda, which
 * may have to be shown first.
 */
class JobPlaceHolder extends BaseStore<{ SHOW_IN_JOB: JobPlace }> {
  readonly #state = this.hold(() => ({ place: undefined as JobPlace | undefined, isToBeOpened: false }));

  /** Gives the place whose job the agenda has to open, and only once. */
  takeJob(): JobPlace | undefined {
    const { place, isToBeOpened } = this.#state;
    if (!isToBeOpened) return undefined;
    this.#state.set({ isToBeOpened: false });
    return place;
  }
  /** Leaves the place to the agenda, which shows next; without one nothing is wanted any more. */
  leaveToAgenda(place?: JobPlace): void {
    this.#state.set({ place, isToBeOpened: Boolean(place) });
  }
  /** Keeps the place for its job, which shows next. */
  keep(place: JobPlace): void {
    this.#state.set({ place });
  }

  /** Gives the places to the job that they are meant for, and only once. */
  takePlaces(assignmentId: string | undefined): readonly PlaceInJob[] | undefined {
    const { place } = this.#state;
    if (!place || !StringUtils.equalsIgnoreCase(place.assignmentId, assignmentId)) return undefined;
    this.#state.reset();
    return place.places;
  }

  protected override readonly handlers: AppActionHandlers = {
    SHOW_IN_JOB: (place) => {
      this.leaveToAgenda(place);
      this.emit('SHOW_IN_JOB', place);
    },
  };
}
export const JobPlaceStore = new JobPlaceHolder();
