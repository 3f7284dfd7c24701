import { makesNewWork } from 'tavrin-common/common/constants';
import { arrivalOf } from 'tavrin-common/common/entities/receipt';
import { text } from 'tavrin-common/ui/kit/text';
import type { Question } from '../../base/dialogs/ask';
import {
  isDeletionRefused,
  isFromCachedTransaction,
  isStillHere,
  type OpenRecord,
  transactionTypeOf,
} from '../OpenRecord';

/**
 * What becomes of a record whose refused or unsent change is given up.
 * - `GONE`: it goes, since the office never had it.
 * - `KEPT`: it stays, though the office never had it.
 * - `AS BEFORE`: it is as it was before.
 * - `AS BOOKED`: only what the office has booked of it counts, which may be nothing: a customer's order number, a first reading.
 */
export type Fate = 'GONE' | 'KEPT' | 'AS BEFORE' | 'AS BOOKED';

/** Whether the bin is about a change. In a job that is a deletion which was refused. */
export const isAboutChange = (record: OpenRecord): boolean =>
  Boolean(record.route.isFromTransaction) || isDeletionRefused(record);

export function fateOf(record: OpenRecord): Fate {
  const { standing, cacheStatus, table, route } = record;
  if (isDeletionRefused(record)) return 'AS BEFORE';
  if (!standing.isAccepted || cacheStatus === 'CACHED_NEW' || makesNewWork(transactionTypeOf(record)))
    return 'GONE';
  const hasNeverLeft = route.isFromTransaction ? isFromCachedTransaction(record) : isStillHere(record);
  return hasNeverLeft || arrivalOf(table) ? 'AS BEFORE' : 'AS BOOKED';
}

/** The fate of a line whose error is ignored. */
export const fateOfIgnored = ({ standing }: OpenRecord): Fate => (standing.isAccepted ? 'AS BOOKED' : 'KEPT');

/** What the button says that gives the change up, and what is asked then. */
const WORDS: Readonly<Record<Fate, readonly [button: string, fallback: string, question: string]>> = {
  GONE: ['Button_Delete', 'Delete', 'MessageBox_DeleteRefusedEntry'],
  KEPT: ['Label_IgnoreError', 'Ignore error', 'MessageBox_IgnoreERPTransactionError'],
  'AS BEFORE': ['Button_UndoChange', 'Undo change', 'MessageBox_UndoChange'],
  'AS BOOKED': ['Button_GiveUpChange', 'Give up change', 'MessageBox_GiveUpRefusedChange'],
};
export const buttonTextOf = (fate: Fate): string => text(WORDS[fate][0], WORDS[fate][1]);

/** Asks whether a change is to be given up, whatever becomes of its record. */
export const usualQuestion = (): string =>
  text('MessageBox_ConfirmDeleteTransaction', 'Are you sure you want to delete this transaction?');
/** The same, and says what becomes of it. `usual` stands in where the server has no text for that. */
export const questionOf = (fate: Fate, usual = usualQuestion()): Question => ({
  message: text(WORDS[fate][2], usual),
  isDeletion: fate === 'GONE' || fate === 'AS BEFORE',
});
