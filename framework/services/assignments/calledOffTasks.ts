// Tasks of inspections that the office has called off. Kept answers go on naming them until the server has heard that the
// technician knows it.
import { storedJson } from '../../common/storage/LocalStore';
import { CancelTransactionService } from '../CancelTransactionService';

/** The elements by the keys of their tasks, both in upper case. */
const elements = storedJson<Readonly<Record<string, string>>>('KEY_CALLED_OFF_TASKS', {});

export const calledOffTasks = {
  note(elementId: string, valueIds: readonly string[]): void {
    const noted = valueIds.map((id) => [id.toUpperCase(), elementId.toUpperCase()]);
    elements.set({ ...elements.get(), ...Object.fromEntries(noted) });
  },
  /** Gives the keys of the tasks whose end the server has still to hear of, and forgets the others. */
  async get(): Promise<ReadonlySet<string>> {
    const noted = Object.entries(elements.get());
    const areUnheard = await Promise.all(
      noted.map(([, elementId]) => CancelTransactionService.isCancellingReplacedWork(elementId)),
    );
    const unheard = noted.filter((_, place) => areUnheard[place]);
    if (unheard.length < noted.length) elements.set(Object.fromEntries(unheard));
    return new Set(unheard.map(([valueId]) => valueId));
  },
};
