import { afterEach, expect, test, vi } from 'vitest';
import { ToastActionCreator } from './ToastActionCreator';

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

test.each([
  ['under it', 'bottom', 0],
  ['elsewhere', 'top', 1],
])(
  'a long notice gives way once it can be read, where the field that is entered lies %s',
  (_, edge, left) => {
    vi.useFakeTimers();
    const field = document.createElement('textarea');
    field.style.cssText = `position: fixed; ${edge}: 0; width: 100%; height: 60px`;
    document.body.append(field);
    ToastActionCreator.displayToast('What waits is sent with the next step.', 60_000);
    vi.advanceTimersByTime(4000);
    field.focus();
    expect(document.querySelectorAll('.toast')).toHaveLength(1);
    vi.advanceTimersByTime(2000);
    expect(document.querySelectorAll('.toast')).toHaveLength(left);
  },
);
