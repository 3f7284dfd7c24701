// What can be done to several selected jobs at once: a signature for all, or one form that is saved for each.
import { asEdit } from 'tavrin-common/actions/signin/editHasEnded';
import { RowLinks } from 'tavrin-common/common/constants';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploading } from '../base/kit/sayUploading';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { SignatureUploadActionCreator } from '../documents/batch/SignatureUploadActionCreator';
import type { SignatureKind } from '../documents/signatureRecords';
import { SignatureDialog } from '../documents/signatures/SignatureDialog';
import type { BatchKind, BatchRefusal, BatchResult, Selection } from '../selection/Batch';
import { InspectionTaskReportActionCreator } from '../selection/InspectionTaskReportActionCreator';
import { MultipleSelectionActionCreator } from '../selection/MultipleSelectionActionCreator';
import { labelOf, rowOfCard } from '../selection/MultipleSelectionAPI';
import { MultipleSelectionStore } from '../selection/MultipleSelectionStore';
import { ServiceReportActionCreator } from '../selection/ServiceReportActionCreator';
import { askWhile } from './askWhile';
import { sayError } from './notices';
import { type Job, settleChanges, showJob } from './openAssignment';

interface Batch {
  /** The key of its name, and the name where the server has none. */
  readonly name: readonly [key: string, fallback?: string];
  /** Which jobs it can be done for. */
  readonly needs: readonly [key: string, english: string];
  validate(selection: Selection): Promise<BatchRefusal | 'running' | undefined> | BatchRefusal | undefined;
  begin(selection: Selection, screen: AbortSignal, name: string): Promise<void>;
}

function sayRefused(refusal: BatchRefusal, name: string, needs: string): Promise<void> {
  if (refusal.reason === 'exists')
    return sayError(
      text(
        'MessageBox_MultipleSelectionEntityExists',
        'Some assignments selected already have its {0}.',
        name,
      ),
      ...refusal.assignments.toSorted(),
    );
  if (refusal.reason === 'check failed') return sayError(text('MessageBox_ErrorEncountered'));
  return sayError(
    text(
      'MessageBox_MultipleSelectionValidateFailed',
      'Assignments selected did not meet the group criteria. Change is not allowed.',
    ),
    needs,
  );
}

/** The dialog stays until the signature is stored for at least one job, and says itself when it is for none. */
const signOff = (kind: SignatureKind, nameKey: string, needs: Batch['needs']): Batch => ({
  name: [nameKey],
  needs,
  validate: (selection) => SignatureUploadActionCreator.validateMultipleSelection(selection, kind),
  async begin(selection, screen, name) {
    const result = await asEdit(
      askWhile<BatchResult>(screen, (answer) => (
        <SignatureDialog
          kind={kind}
          upload={(given) => SignatureUploadActionCreator.uploadSignature(selection, given)}
          onClose={answer}
        />
      )),
    );
    if (!result) return;
    MultipleSelectionActionCreator.clearSelection();
    if (result.failed.length)
      await sayError(text('MessageBox_FailedUpload', undefined, name), ...result.failed.map(labelOf));
    else sayUploading(name);
  },
});

/** Those of the selected jobs that the agenda lists, in the order in which they were selected. */
function listed(selection: Selection): Job[] {
  const layout = CalendarFilterStore.getLayout();
  return selection.flatMap((job) => {
    const row = rowOfCard(String(job.ServiceAssignmentID), CalendarFilterStore.getFilterList());
    return layout && row ? [{ layout, row }] : [];
  });
}

/** Opens the form of the job that was selected first. */
function openFirst(selection: Selection, screen: AbortSignal, rowLink: string): Promise<void> {
  const [first] = listed(selection);
  return first ? showJob(first, screen, rowLink) : sayError(text('MessageBox_ErrorEncountered'));
}

const BATCHES: Readonly<Record<BatchKind, Batch>> = {
  CUSTOMER_SIGNATURE: signOff('customer', 'Signature_Customer', [
    'Label_JobsOfOneCustomer',
    'Choose finished jobs of one customer.',
  ]),
  TECHNICIAN_SIGNATURE: signOff('technician', 'Signature_Technician', [
    'Label_JobsFinished',
    'Choose finished jobs.',
  ]),
  SERVICE_REPORT: {
    name: ['Service_Report', 'Service Report'],
    needs: ['Label_JobsOfOneOrder', 'Choose jobs of one work order.'],
    validate: ServiceReportActionCreator.validateMultipleSelection,
    begin: (selection, screen) => openFirst(selection, screen, RowLinks.multipleServiceErrorReportUpdate),
  },
  INSPECTION_TASKS: {
    name: ['Inspection_Report', 'Inspection Report'],
    needs: [
      'Label_JobsInspectedAlike',
      'Choose jobs with the same inspection tasks. Without a network, they have to be taken along before.',
    ],
    validate: InspectionTaskReportActionCreator.validateMultipleSelection,
    begin: (selection, screen) => openFirst(selection, screen, RowLinks.multipleInspectionTaskReportUpdate),
  },
};

const idsOf = (selection: Selection): string => selection.map((job) => job.ServiceAssignmentID).join();

/**
 * Settles what the office has done to the selected jobs, checks them, and begins the batch or says why not. A selection that
 * has changed meanwhile was given up.
 */
export async function runBatch(kind: BatchKind, screen: AbortSignal): Promise<void> {
  const { name, needs, validate, begin } = BATCHES[kind];
  const selection = MultipleSelectionStore.serviceAssignmentDetails;
  for (const job of listed(selection)) if (!(await settleChanges(job, screen))) return;
  const refusal = await validate(selection);
  const isStillSelected = idsOf(MultipleSelectionStore.serviceAssignmentDetails) === idsOf(selection);
  if (refusal === 'running' || screen.aborted || !isStillSelected) return;
  await (refusal
    ? sayRefused(refusal, text(...name), text(...needs))
    : begin(selection, screen, text(...name)));
}
