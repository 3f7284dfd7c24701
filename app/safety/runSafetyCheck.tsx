import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { hasRemarks } from 'tavrin-common/api/safety/tasks';
import { typedEntries } from 'tavrin-common/common/cache/typedEntries';
import { getCodeGroupIDs } from 'tavrin-common/common/lists/rowValues';
import { SafetyCheckStore } from 'tavrin-common/stores/SafetyCheckStore';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../base/dialogs/ask';
import { askAbout, type JobInQuestion } from '../base/dialogs/askAbout';
import { SafetyCheckDialog } from './SafetyCheckDialog';
import type { SafetyCheckEnd } from './SafetyCheckModel';

export interface SafetyCheckOptions {
  /** Shows what was reported before. Otherwise every task is reported anew; until that is saved, the office keeps the last check. */
  readonly keepsValues?: boolean;
}

const hasActiveTasks = (): boolean => Object.keys(SafetyCheckStore.getSafetyCheckList()).length > 0;

/** Loads what the rows of a list with remarks are drawn with. False: they cannot be drawn. */
async function loadInputs(): Promise<boolean> {
  const layout = SafetyCheckStore.getSafetyCheckLayout();
  if (!layout) return false;
  await Promise.all([
    SafetyCheckActionCreator.fetchDialogForInlineEdit(layout.MainTableID),
    SafetyCheckActionCreator.fetchCodeGroups(getCodeGroupIDs(layout)),
  ]);
  return Boolean(
    SafetyCheckStore.getDialogGroup()?.length && SafetyCheckStore.getSafetyCheckFilterCodeGroups(),
  );
}

/** Loads the server's word on the check. Gives why it ends without one, or nothing. */
async function load(assignmentId: string): Promise<SafetyCheckEnd | undefined> {
  const read = await (hasRemarks()
    ? SafetyCheckActionCreator.fetchSafetyInspectionTasksFromFilter(assignmentId, false)
    : SafetyCheckActionCreator.fetchSafetyInspectionTasks(assignmentId, false));
  if (!read.ok) return 'not read';
  if (!hasActiveTasks() && !Object.keys(SafetyCheckStore.getCancelledSafetyCheckList()).length)
    return 'nothing to check';

  if (hasRemarks() && !(await loadInputs())) {
    await tell(text('MessageBox_ErrorEncountered'));
    return 'closed';
  }
  return undefined;
}

/** The server's word on the last check. It may come after that check was closed, and would fill the store of the next. */
let lastWord: Promise<unknown> = Promise.resolve();

/** Shows what the device has of the check at once. Entries can be made as soon as the server's word is there. */
async function check(
  job: JobInQuestion,
  { keepsValues = false }: SafetyCheckOptions,
): Promise<SafetyCheckEnd> {
  const { id: assignmentId } = job;
  await Promise.all([lastWord, typedEntries.load()]);
  SafetyCheckStore.open(assignmentId, !keepsValues);
  await SafetyCheckActionCreator.showKeptTasks(assignmentId);
  const isShown = hasActiveTasks() && (!hasRemarks() || (await loadInputs()));
  const word = load(assignmentId);
  lastWord = word;
  const without = isShown ? undefined : await word;
  if (without) return without;
  const end = await askAbout<SafetyCheckEnd>(job, (answer) => (
    <SafetyCheckDialog assignmentId={assignmentId} word={word} onEnd={answer} />
  ));
  return end ?? 'left';
}

export const safetyCheckNotRead = (): string =>
  text('MessageBox_SafetyCheckNotRead', 'The safety check could not be read. Try again.');

let lastCheck: Promise<unknown> = Promise.resolve();

/**
 * Loads an assignment's safety check and shows it until it is saved or closed. `SafetyCheckStore` holds one check at a
 * time, so a second one waits for the first.
 */
export function runSafetyCheck(
  job: JobInQuestion,
  options: SafetyCheckOptions = {},
): Promise<SafetyCheckEnd> {
  const result = lastCheck.then(async () => {
    const end = await check(job, options);
    if (end !== 'passed') SafetyCheckActionCreator.removeUpdatedInspectionValues();
    return end;
  });
  lastCheck = Promise.allSettled([result]);
  return result;
}
