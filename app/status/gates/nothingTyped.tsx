import { typedEntries } from 'tavrin-common/common/cache/typedEntries';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { askAbout } from '../../base/dialogs/askAbout';
import { isOpen, type JobTab, showInJob } from '../../base/navigation/showInJob';
import { dropEntries, hasUnsavedEntries } from '../../base/state/unsavedEntries';
import { StatusMessage, showRefusal } from '../answers/StatusMessage';
import { statusActionText } from '../statusNames';
import type { Gate, StatusChoice } from './StatusChoice';

/** The statuses after which nothing can be saved for the job any more, or nobody looks for it there. */
const ENDS: readonly string[] = ['WorkCompleted', 'WorkApprovedByCustomer', 'Rejected', 'ToBeReassigned'];

/** Where in the job an entry is found again, by what it was typed for. */
const PLACES: readonly (readonly [RegExp, JobTab | undefined])[] = [
  // Safety checks and reports for several jobs are kept until they are saved. The other two only describe an entry.
  [/^SAFETY CHECK|_MULTIPLE|_BEFORE$|_ENTERED$/, undefined],
  [/_TIMEREPORT,/, 'time'],
  [/_EXPENSE,/, 'newCost'],
  [/^CART |_(MATERIAL|[^,]{36}),/, 'newMaterial'], // the last ones are a part's details, by job and part
  [/,/, 'status'], // what the job's own buttons open, and hours in lists of labor and travel
  [/_/, 'report'], // the job's form goes to the tab by itself
];
const placeOf = (id: string): JobTab | undefined => PLACES.find(([kind]) => kind.test(id))?.[1];

const askWhatBecomes = ({ assignment, newStatus }: StatusChoice) =>
  askAbout<'discard' | 'show'>(assignment, (answer) => (
    <StatusMessage
      type="info"
      title={statusActionText(newStatus)}
      message={text(
        'MessageBox_TypedForJob',
        'You have typed something for this job and not saved it. "Show me" leads there. If you do not see it, press "Add".',
      )}
      buttons={[
        { text: text('Button_Discard', 'Discard'), isDelete: true, click: () => answer('discard') },
        { text: text('Button_ShowMe', 'Show me'), isPrimary: true, click: () => answer('show') },
      ]}
      onDismiss={() => answer()}
    />
  ));

/**
 * No job ends before what was typed for it is saved or given up: in the form that is open, or before the app was ended. The
 * latter is seen by nobody who does not look for it, so it is asked about there and then.
 */
export const nothingTyped: Gate = async (choice) => {
  const { assignment, newStatus } = choice;
  if (!ENDS.includes(newStatus)) return choice;
  const isInForm = () => isOpen(assignment) && hasUnsavedEntries();
  if (isInForm()) {
    const saveFirst = text(
      'MessageBox_SaveEntriesFirst',
      'What you have entered here is not saved yet. Save it first.',
    );
    await showRefusal(assignment, saveFirst, undefined, { towards: statusActionText(newStatus) });
    return undefined;
  }
  // What was typed into the open edit and taken out again is nothing to save.
  const edited = DetailStore.isEditMode() && DetailStore.placeOfFields()[0];
  const ids = (await typedEntries.idsOf(assignment.id)).filter((id) => id !== edited && placeOf(id));
  if (!ids.length) return choice;
  const wanted = await askWhatBecomes(choice);
  // The form may have taken the entries up meanwhile, and would ask whether they are to be discarded.
  if (wanted === 'show' && !isInForm()) showInJob(assignment, ...new Set(ids.map(placeOf)), 'status');
  if (wanted !== 'discard') return undefined;
  if (!edited) dropEntries(); // the job's form may show them by now
  for (const id of ids) typedEntries.forget(id);
  return choice;
};
