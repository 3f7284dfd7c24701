import type { Outcome } from 'tavrin-common/actions/announce';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';

/** Whether a write has worked; a failure is shown. */
export async function hasWritten(outcome: Outcome<unknown>): Promise<boolean> {
  if (!outcome.ok)
    await tell(
      text('MessageBox_ChangeNotSaved', 'The change could not be saved. Try again.'),
      outcome.error.message,
    );
  return outcome.ok;
}
