/*
 * Checks which callbacks the buttons of `ModalDialog` fire, and that `DialogHost` shows waiting
 * dialogs in turn.
 */
import '../../testing/jsdom';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DialogHost, showDialog } from './DialogHost';
import type { ModalDialogProps } from './dialogTypes';
import { ModalDialog } from './ModalDialog';

afterEach(cleanup);

// The buttons are clicked in the order of their names, not as they are drawn. `onClose` only
// writes to the log, so the dialog stays and the later buttons can still be clicked.
test.each<[buttons: string, given: (log: string[]) => Partial<ModalDialogProps>, heard: string[]]>([
  ['two buttons: the second cancels', () => ({}), ['first', 'second', 'close']],
  [
    'three buttons: only the third closes',
    (log) => ({ tertiaryButtonText: 'Third', onTertiaryButtonClick: () => log.push('third') }),
    ['first', 'second', 'third', 'close'],
  ],
])('%s', (_, given, heard) => {
  const log: string[] = [];
  render(
    <ModalDialog
      content="Text"
      onClose={() => log.push('close')}
      primaryButtonText="First"
      onPrimaryButtonClick={() => log.push('first')}
      secondaryButtonText="Second"
      onSecondaryButtonClick={() => log.push('second')}
      {...given(log)}
    />,
  );
  for (const name of ['First', 'Second', 'Third']) {
    const button = screen.queryByRole('button', { name });
    // The first row has no third button: the query gives null and the click is left out.
    if (button) fireEvent.click(button);
  }
  expect(log).toEqual(heard);
});

test('dialogs without a screen show one after the other', () => {
  render(<DialogHost />);
  const [first, second] = ['One', 'Two'].map((content) => {
    // `act` does not hand on what its callback returns, so the hiding function leaves through this
    // variable.
    let hide = (): void => undefined;
    act(() => {
      hide = showDialog(<ModalDialog content={content} />);
    });
    return hide;
  });
  // `getByRole` throws on two matches, so this also proves that the second dialog is not drawn
  // yet.
  expect(screen.getByRole('dialog').textContent).toBe('One');
  act(() => first?.());
  expect(screen.getByRole('dialog').textContent).toBe('Two');
  act(() => second?.());
  expect(screen.queryByRole('dialog')).toBeNull();
});
