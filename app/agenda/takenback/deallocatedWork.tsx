import { announce } from 'tavrin-common/actions/announce';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploading } from '../../base/kit/sayUploading';
import { lineOfJob } from '../../detail/notices/lineOfJob';
import { statusesNotSent } from '../../detail/notices/lostChanges';
import { askWhile } from '../askWhile';
import { sayError } from '../notices';
import {
  confirmDeallocation,
  type DeallocatedOperation,
  deleteChanges,
  deleteStatuses,
  foundOperations,
  isSendable,
  readDeallocations,
  sendChanges,
} from './deallocations';

type Operations = readonly DeallocatedOperation[];
type Text = readonly [key: string, fallback: string];

const CONFIRM: Text = ['Button_Confirm', 'Confirm'];
const QUESTIONS = {
  send: {
    message: [
      'Label_UploadWorkOrderOperationCache',
      'The following Work Order - Operation has been deallocated. Would you like to send out all related transactions?',
    ],
    buttons: [
      ['Button_No', 'No'],
      ['Button_Yes', 'Yes'],
    ],
  },
  delete: {
    message: [
      'Label_DeleteWorkOrderOperationCache',
      'All related transactions for the following Work Order - Operation will be deleted from cache.',
    ],
    buttons: [['Button_Cancel', 'Cancel'], CONFIRM],
  },
  contactOffice: {
    message: [
      'Label_DeallocatedWorkOrderOperation',
      'The following Work Order - Operation has been deallocated. Please contact back office for further instruction.',
    ],
    buttons: [CONFIRM],
  },
} as const satisfies Record<string, { message: Text; buttons: readonly Text[] }>;

const linesOf = (operations: Operations): string[] => [
  ...new Set(
    operations.map(({ OrderNumber, ServiceAssignmentNumber, description }) =>
      lineOfJob(OrderNumber, ServiceAssignmentNumber, description),
    ),
  ),
];

/** Says that the status changes are lost, if some wait. */
const lostStatuses = (operations: Operations): string[] =>
  operations.some(({ changes }) => !changes.every(isSendable)) ? [statusesNotSent()] : [];

/** True for the last button, false for the other; undefined when the screen was left. */
function askAbout(operations: Operations, question: keyof typeof QUESTIONS, screen: AbortSignal) {
  const { message, buttons }: { message: Text; buttons: readonly Text[] } = QUESTIONS[question];
  const lost = question === 'delete' ? [] : lostStatuses(operations);
  return askWhile<boolean>(screen, (answer) => (
    <MessageDialog
      type="warn"
      title={text('Label_Warning')}
      buttons={buttons.map((label, index) => {
        const isPrimary = index === buttons.length - 1;
        return { text: text(...label), isPrimary, click: () => answer(isPrimary) };
      })}
    >
      {[text(...message), ...lost, '', ...linesOf(operations)].join('\n')}
    </MessageDialog>
  ));
}

async function sendOrDelete(
  operations: Operations,
  screen: AbortSignal,
): Promise<'send' | 'delete' | undefined> {
  while (!screen.aborted) {
    if (await askAbout(operations, 'send', screen)) return 'send';
    if (await askAbout(operations, 'delete', screen)) return 'delete';
  }
  return undefined;
}

/** An operation of which something could not be queued is not confirmed: the question comes again. */
async function send(operations: Operations): Promise<void> {
  sayUploading();
  const failed: DeallocatedOperation[] = [];
  for (const operation of operations) {
    if (await sendChanges(operation)) await confirmDeallocation(operation);
    else failed.push(operation);
  }
  if (failed.length) await sayError(text('MessageBox_FailedUpload', undefined, ''), ...linesOf(failed));
}

async function giveUp(operations: Operations, deleteOf = deleteChanges): Promise<void> {
  for (const operation of operations) {
    await deleteOf(operation);
    await confirmDeallocation(operation);
  }
}

async function settle(operations: Operations, screen: AbortSignal): Promise<void> {
  const withReports = operations.filter(({ changes }) => changes.some(isSendable));
  const others = operations.filter((operation) => !withReports.includes(operation));
  if (withReports.length) {
    const choice = await sendOrDelete(withReports, screen);
    if (!choice) return;
    await (choice === 'send' ? send : giveUp)(withReports);
  }
  if (others.length && (await askAbout(others, 'contactOffice', screen)))
    await giveUp(others, deleteStatuses);
}

/** The questions come one after another, whichever screen asks them: the next finds what the last has left. */
let lastQuestion: Promise<void> = Promise.resolve();
function inTurn(ask: () => Promise<void>): Promise<void> {
  lastQuestion = lastQuestion.then(ask);
  return lastQuestion;
}

/**
 * Tells the technician of operations that were taken away, sends or deletes what waits for them, and confirms each to
 * the server. A history that cannot be read is passed over in silence: the next opening or refresh asks again.
 */
export const settleDeallocatedWork = (screen: AbortSignal): Promise<void> => inTurn(() => settleAll(screen));

async function settleAll(screen: AbortSignal): Promise<void> {
  if (screen.aborted || !ZelkUtils.isOnline()) return;
  const read = await announce('AgendaContainer - loadDeallocatedServiceAssignments', () =>
    readDeallocations(screen),
  );
  if (!read.ok) return;
  const settled = await announce('AgendaContainer - processDeallocatedServiceAssignments', () =>
    settle(read.result, screen),
  );
  if (!settled.ok) await sayError(text('MessageBox_ErrorEncountered'), settled.error.message);
}

/** Does the same once the agenda or a queue has found that work for which something waits here is gone. */
export const settleFoundWork = (screen: AbortSignal): Promise<void> =>
  inTurn(async () => {
    const found = await announce('AgendaContainer - foundOperations', () => foundOperations());
    if (found.ok && found.result.length) await settleAll(screen);
  });
