import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';
import type { ServiceAssignmentDetail } from './Batch';

/** An assignment with the parameters by which its lists are filtered. */
export interface InspectedAssignment extends ServiceAssignmentDetail {
  readonly childFilterParams?: ParamMap;
}

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    VALIDATE_MULTIPLE_SERVICE_REPORT_DONE: { serviceAssignmentDetails: readonly ServiceAssignmentDetail[] };
    VALIDATE_MULTIPLE_INSPECTION_TASK_DONE: { serviceAssignmentDetails: readonly InspectedAssignment[] };
    /** One record of the batch is on the device. `content` stands for what the form said of it. */
    BATCH_RECORD_WRITTEN: { key: string; content: string };
    SAVE_MULTIPLE_INSPECTION_TASK_REPORT_DONE: undefined;
  }
}

/** The assignments for which the open form is filled in. The selection itself ends when the agenda closes. */
class BatchForm extends Store {
  readonly #state = this.hold(() => ({
    assignments: [] as readonly InspectedAssignment[],
    written: new Map<string, string>(),
  }));

  /** The assignments that have passed the last validation, in the order of their selection. */
  get serviceAssignmentDetails(): readonly InspectedAssignment[] {
    return this.#state.assignments;
  }
  /** Whether an earlier save of this form has written the record: just so, if `content` is given. */
  isWritten(key: string, content?: string): boolean {
    const { written } = this.#state;
    return content === undefined ? written.has(key) : written.get(key) === content;
  }

  #open(assignments: readonly InspectedAssignment[]): void {
    this.#state.set({ assignments, written: new Map() });
  }

  protected override readonly handlers: ActionHandlers = {
    VALIDATE_MULTIPLE_SERVICE_REPORT_DONE: (data) => this.#open(data.serviceAssignmentDetails),
    VALIDATE_MULTIPLE_INSPECTION_TASK_DONE: (data) => this.#open(data.serviceAssignmentDetails),
    BATCH_RECORD_WRITTEN: ({ key, content }) => {
      this.#state.written.set(key, content);
    },
    SAVE_MULTIPLE_INSPECTION_TASK_REPORT_DONE: () => this.#state.reset(),
  };
}
export const BatchFormStore = new BatchForm();
