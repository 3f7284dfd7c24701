// Tasks of inspections that the office has called off. The server's answers go on naming them until it has heard that the
// technician knows it.
import { storedJson } from '../../common/storage/LocalStore';
import { askedAtOf, asOldAs } from '../../core/read/answerOrigin';
import { CancelTransactionService } from '../CancelTransactionService';
import { confirmedNotices } from './confirmedNotices';

/** The elements by the keys of their tasks, both in upper case. */
const elements = storedJson<Readonly<Record<string, string>>>('KEY_CALLED_OFF_TASKS', {});

/** Gives the keys of the tasks that an answer names though they are over, if the server was asked for it at that time. */
async function readKeys(askedAt: number): Promise<ReadonlySet<string>> {
  const noted = Object.entries(elements.get());
  const over = new Set<string>();
  for (const id of new Set(noted.map(([, elementId]) => elementId)))
    if (
      confirmedNotices.isMissingIn(askedAt, id) ||
      (await CancelTransactionService.isCancellingReplacedWork(id))
    )
      over.add(id);
  return new Set(noted.filter(([, elementId]) => over.has(elementId)).map(([valueId]) => valueId));
}

export const calledOffTasks = {
  note(elementId: string, valueIds: readonly string[]): void {
    const noted = valueIds.map((id) => [id.toUpperCase(), elementId.toUpperCase()]);
    elements.set({ ...elements.get(), ...Object.fromEntries(noted) });
  },
  /** Leaves them out of an answer of the server's, of which each part names a task. */
  async leaveOut<T>(
    answer: readonly T[],
    keyOf: (part: T) => unknown,
    askedAt = askedAtOf(answer),
  ): Promise<readonly T[]> {
    const keys = await readKeys(askedAt);
    const isLeft = (part: T): boolean => !keys.has(String(keyOf(part)).toUpperCase());
    return keys.size ? asOldAs(answer, answer.filter(isLeft)) : answer;
  },
};
