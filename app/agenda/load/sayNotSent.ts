import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { type AgendaLoad, textIn, unlistedJob } from './AgendaLoad';

const TOAST_MS = 10_000;
/** What the office has done to the job meanwhile: the key of the message, and its words where the server has none. */
const MESSAGES = {
  completed: [
    'MessageBox_StatusOvertaken',
    'The office has completed {0} | {1} meanwhile. Your last status there is not sent.',
  ],
  'planned anew': [
    'MessageBox_StatusOfFormerPlan',
    'The office has planned {0} | {1} anew. Your last status there is not sent. Choose it again.',
  ],
} as const;

/** Tells that a status is given up which still waited when the office had changed the job. */
export function sayNotSent(load: AgendaLoad, assignmentId: string, change: keyof typeof MESSAGES): void {
  const row = load.rows.find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === assignmentId.toUpperCase());
  const job = unlistedJob(load, assignmentId);
  const names = (['orderNumber', 'operationNumber'] as const).map(
    (column) => (row && textIn(load, row, column)) || job?.[column],
  );
  const [key, words] = MESSAGES[change];
  ToastActionCreator.displayToast(text(key, words, ...names), TOAST_MS, 'warn');
}
