// Tasks of inspections that the office has called off. The server's answers go on naming them until it has heard that the
// technician knows it.
import { storedJson } from '../../common/storage/LocalStore';
import { asOldAs } from '../../core/read/answerOrigin';
import { CancelTransactionService } from '../CancelTransactionService';

/** The elements by the keys of their tasks, both in upper case. */
const elements = storedJson<Readonly<Record<string, string>>>('KEY_CALLED_OFF_TASKS', {});

/** Gives the keys of the tasks whose end the server has still to hear of, and forgets the others. */
async function readKeys(): Promise<ReadonlySet<string>> {
  const noted = Object.entries(elements.get());
  const areUnheard = await Promise.all(
    noted.map(([, elementId]) => CancelTransactionService.isCancellingReplacedWork(elementId)),
  );
  const unheard = noted.filter((_, place) => areUnheard[place]);
  if (unheard.length < noted.length) elements.set(Object.fromEntries(unheard));
  return new Set(unheard.map(([valueId]) => valueId));
}

export const calledOffTasks = {
  note(elementId: string, valueIds: readonly string[]): void {
    const noted = valueIds.map((id) => [id.toUpperCase(), elementId.toUpperCase()]);
    elements.set({ ...elements.get(), ...Object.fromEntries(noted) });
  },
  /** Leaves them out of an answer of the server's, of which each part names a task. */
  async leaveOut<T>(answer: readonly T[], keyOf: (part: T) => unknown): Promise<readonly T[]> {
    const keys = await readKeys();
    const isLeft = (part: T): boolean => !keys.has(String(keyOf(part)).toUpperCase());
    return keys.size ? asOldAs(answer, answer.filter(isLeft)) : answer;
  },
};
