import { makesNewWork } from 'tavrin-common/common/constants';
import { text } from 'tavrin-common/ui/kit/text';
import type { Question } from '../../base/dialogs/ask';
import { isFromCachedTransaction, isStillHere, type OpenRecord, transactionTypeOf } from '../OpenRecord';

/**
 * What becomes of a record whose refused or unsent change is given up.
 * - `GONE`: it goes, since the office never had it.
 * - `KEPT`: it stays, though the office never had it.
 * - `AS BEFORE`: it is as it was before.
 * - `AS BOOKED`: only what the office has booked of it counts, which may be nothing: a customer's order number, a first reading.
 */
export type Fate = 'GONE' | 'KEPT' | 'AS BEFORE' | 'AS BOOKED';
const RECEIPTS = ['PurchaseOrderLine', 'DistributionOrderLine', 'PackageLine'];

export function fateOf(record: OpenRecord): Fate {
  const { standing, cacheStatus, table, route } = record;
  if (!standing.isAccepted || cacheStatus === 'CACHED_NEW' || makesNewWork(transactionTypeOf(record)))
    return 'GONE';
  const hasNeverLeft = route.isFromTransaction ? isFromCachedTransaction(record) : isStillHere(record);
  return hasNeverLeft || RECEIPTS.includes(table) ? 'AS BEFORE' : 'AS BOOKED';
}

/** The fate of a line whose error is ignored. */
export const fateOfIgnored = ({ standing }: OpenRecord): Fate => (standing.isAccepted ? 'AS BOOKED' : 'KEPT');

const BUTTONS: Readonly<Record<Fate, readonly [key: string, fallback: string]>> = {
  GONE: ['Button_Delete', 'Delete'],
  KEPT: ['Label_IgnoreError', 'Ignore error'],
  'AS BEFORE': ['Button_UndoChange', 'Undo change'],
  'AS BOOKED': ['Button_GiveUpChange', 'Give up change'],
};
/** What the button says that gives the change up. */
export const buttonTextOf = (fate: Fate): string => text(...BUTTONS[fate]);

const QUESTIONS: Readonly<Record<Fate, string>> = {
  GONE: 'MessageBox_DeleteRefusedEntry',
  KEPT: 'MessageBox_IgnoreERPTransactionError',
  'AS BEFORE': 'MessageBox_UndoChange',
  'AS BOOKED': 'MessageBox_GiveUpRefusedChange',
};
/** Asks whether a change is to be given up, whatever becomes of its record. */
export const usualQuestion = (): string =>
  text('MessageBox_ConfirmDeleteTransaction', 'Are you sure you want to delete this transaction?');
/** The same, and says what becomes of it. `usual` stands in where the server has no text for that. */
export const questionOf = (fate: Fate, usual = usualQuestion()): Question => ({
  message: text(QUESTIONS[fate], usual),
  isDeletion: fate === 'GONE' || fate === 'AS BEFORE',
});
