import { zelk } from 'tavrin-common/core/zelk';
import { text } from 'tavrin-common/ui/kit/text';

/** Says how a new operation comes to its work order while the list of those cannot be read; nothing while it can. */
export const wayToOrder = (): string | undefined =>
  zelk.isServerUsable()
    ? undefined
    : text(
        'MessageBox_OrderWithoutNetwork',
        'The office cannot be reached now to list its orders. Open the "Details" of a job of the order instead, and choose "New operation" in the menu there.',
      );
