import { announce } from 'tavrin-common/actions/announce';
import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { VoklValidation } from 'tavrin-common/common/validation/VoklValidation';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../base/dialogs/ask';
import type { AssignmentForStatus, StatusChoice } from './gates/StatusChoice';
import { statusesAfter } from './statusNames';
import { statusWork } from './statusWork';

export interface StatusButtonState {
  /** The name of the present status. */
  readonly status: string;
  readonly isBusy: boolean;
}

/** Gates, checks and dialogs are far larger than the button, and the first cards don't wait for them. */
const loadRules = () => import('./followChoice');

/** One status button: the gates, then the change, then the answers to its refusals. It does one thing at a time. */
export class StatusChangeModel extends ScreenModel {
  readonly #given: () => AssignmentForStatus;
  #isBusy = false;
  /** The change that was made here, until the owner has read it too. */
  #made?: { readonly from: string; readonly status: string; readonly lastChangeStatusDate?: number };

  /** `assignment` is asked at every use. */
  constructor(assignment: () => AssignmentForStatus) {
    super();
    this.#given = assignment;
  }
  override start(): () => void {
    return () => undefined;
  }
  get state(): StatusButtonState {
    return { status: this.#assignment().status, isBusy: this.#isBusy };
  }
  /** Names the assignment by what is to be done. */
  get title(): string | undefined {
    return this.#given().description;
  }
  get nextStatuses(): readonly string[] {
    const { status, elementSyncStatus } = this.#assignment();
    return statusesAfter(status).filter((next) =>
      VoklValidation.isNextStatusAllowed(next, elementSyncStatus),
    );
  }

  /** Makes the assignment the selected one of its list, as a tap on its card does. */
  select(): void {
    loadRules().catch(() => undefined); // while the menu is read; a choice tries again and reports the failure
    const { id, filterGroupId } = this.#given();
    FilterSelectedItemLocalStorage.primaryKey(filterGroupId).set(id);
    ServiceAssignmentLocalStorage.currentAssignmentId.set(id);
    dispatch('ASSIGNMENT_CHOSEN', { primaryKey: id });
  }

  /** Changes to one of `nextStatuses`. It ends when the last dialog has closed, and never rejects. */
  async choose(newStatus: string): Promise<void> {
    if (this.nextStatuses.includes(newStatus))
      await this.#alone((assignment) => this.#change({ assignment, newStatus }));
  }

  /**
   * Gives the assignment the status that a time report needs, and stops the others if the technician has agreed to that.
   * `timeReport` is saved with it. False: nothing is saved.
   */
  startForTimeReport(
    newStatus: 'WorkStarted' | 'TravelStarted',
    stopsOthers: boolean,
    timeReport?: EntityUpload,
  ): Promise<boolean> {
    return this.#alone(async (assignment) => {
      DetailActionCreator.setIsSavingReportTime(true);
      try {
        if (assignment.status !== newStatus)
          return await this.#change({
            assignment,
            newStatus,
            isForTimeReport: true,
            timeReport,
            stopsOthers,
          });
        const { keepChange, stopOtherOperations } = await loadRules();
        if (stopsOthers && !(await stopOtherOperations(assignment))) return false;
        if (timeReport) await keepChange(timeReport);
        return true;
      } finally {
        DetailActionCreator.setIsSavingReportTime(false);
      }
    });
  }

  async #change(chosen: StatusChoice): Promise<boolean> {
    const from = this.#given().status;
    const made = await (await loadRules()).followChoice(chosen);
    if (!made) return false;
    const status = made.newStatus === 'Reset' ? 'Assigned' : made.newStatus;
    this.#made = { from, status, lastChangeStatusDate: made.date };
    return true;
  }

  /** Does the work unless other work on the assignment runs; false then, and when it fails. */
  async #alone(work: (assignment: AssignmentForStatus) => Promise<boolean>): Promise<boolean> {
    const assignment = { ...this.#assignment(), isAskerThere: askedIn('user') };
    const endWork = statusWork.begin(assignment.id);
    if (!endWork) return false;
    this.#setBusy(true);
    const outcome = await announce('StatusChangeModel', () => work(assignment));
    if (!outcome.ok) await tell(text('MessageBox_RequestError'), outcome.error.message);
    endWork();
    this.#setBusy(false);
    return outcome.ok && outcome.result;
  }

  #assignment(): AssignmentForStatus {
    const given = this.#given();
    if (this.#made?.from !== given.status) this.#made = undefined;
    if (!this.#made) return given;
    return { ...given, status: this.#made.status, lastChangeStatusDate: this.#made.lastChangeStatusDate };
  }
  #setBusy(isBusy: boolean): void {
    this.#isBusy = isBusy;
    this.changed();
  }
}
