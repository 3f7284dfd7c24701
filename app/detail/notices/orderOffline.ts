import { zelk } from 'tavrin-common/core/zelk';
import { text } from 'tavrin-common/ui/kit/text';

/** Says how a new operation comes to its work order while the list of those cannot be read; nothing with a network. */
export const wayToOrder = (): string | undefined =>
  zelk.isOnline()
    ? undefined
    : text(
        'MessageBox_OrderWithoutNetwork',
        'Without a network the orders cannot be listed. Open a job of the order instead, and choose "New operation" in its menu.',
      );
