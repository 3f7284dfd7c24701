import type { ReactElement } from 'react';
import { askIn } from '../base/dialogs/ask';

/** Shows a dialog that belongs to a screen: when that is left, it closes without an answer. */
export async function askWhile<T>(
  screen: AbortSignal,
  dialog: (answer: (value?: T) => void) => ReactElement,
): Promise<T | undefined> {
  if (screen.aborted) return undefined;
  let close = (): void => undefined;
  const given = await askIn<T>((answer) => {
    close = () => answer();
    screen.addEventListener('abort', close);
    return dialog(answer);
  });
  screen.removeEventListener('abort', close);
  return given;
}
