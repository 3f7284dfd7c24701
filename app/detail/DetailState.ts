import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import type { AssignmentSummary } from '../base/state/assignmentSummary';
import type { SigInfo } from '../documents/Documents';
import type { LeftPanelSelectMode } from './assignment/LeftPanelStore';
import type { ShownRecord } from './composition';
import type { Notice } from './notices/assignmentNotices';
import type { FormView } from './OpenRecord';

/** What the detail screen draws. */
export interface DetailState {
  readonly title: string;
  readonly isEditMode: boolean;
  readonly isSaving: boolean;
  /** A status change is under way. */
  readonly isLoading: boolean;
  readonly form: FormView;
  /** What a refusal has led to: the form shows the tab with one of these fields. */
  readonly wantedFields?: readonly string[];
  readonly shown: ShownRecord;
  readonly panel: {
    /** A phone shows the panel in place of the form. A tablet shows both, whatever this says. */
    readonly isVisible: boolean;
    readonly card: LeftPanelSelectMode;
    /** The record's list row, and the codes that it shows. */
    readonly list?: LayoutAndContent;
    readonly codes?: readonly EntityRecord[];
  };
  /** The open assignment, also while one of its child records shows. */
  readonly assignment?: {
    readonly summary: AssignmentSummary;
    readonly lastChangeStatusDate?: number;
    readonly customerSignature: SigInfo;
    readonly technicianSignature: SigInfo;
    readonly hasUnreportedSafetyCheck: boolean;
    readonly refused: readonly string[];
  };
  readonly notice?: Notice;
  /** The earliest time that each time column allows, in epoch ms. */
  readonly earliestStart?: Record<string, number>;
}
