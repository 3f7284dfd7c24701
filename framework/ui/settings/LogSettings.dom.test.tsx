/*
 * Taps through clearing the log, with the clearing itself replaced by a spy.
 */
import '../testing/jsdom';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { LogSettings } from './LogSettings';

test('the log is cleared only after the question', () => {
  const clear = vi.spyOn(LoggerUtils, 'clearLogFile').mockResolvedValue();
  render(<LogSettings isTrace={false} onTraceChange={() => undefined} />);
  const tap = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
  tap('Clear Log');
  // Refusing closes the question, and the button can be tapped again.
  tap('NO');
  expect(clear).not.toHaveBeenCalled();
  tap('Clear Log');
  tap('YES');
  expect(clear).toHaveBeenCalledOnce();
  // The question is gone as soon as it is answered.
  expect(screen.queryByRole('alertdialog')).toBeNull();
});
