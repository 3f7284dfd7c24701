/*
 * Checks in a real browser what depends on layout: whether a notice overlaps the focused field,
 * where its lines break, and where it stands beside a dialog. Each test leaves elements in the
 * page, so all of them are cleared afterwards.
 */
import 'voskix/css/index.css';
import { cleanup, render } from '@testing-library/react';
import { createElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ModalDialog } from '../dialogs/ModalDialog';
import { ToastActionCreator } from './ToastActionCreator';

afterEach(() => {
  vi.useRealTimers();
  cleanup();
  // Notices are appended to the page without React, so `cleanup` alone would leave them for the
  // next test.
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
    // A minute is far beyond the test's six seconds, so only giving way to the field can remove
    // the notice.
    ToastActionCreator.displayToast('What waits is sent with the next step.', 60_000);
    vi.advanceTimersByTime(4000);
    // Focus comes at 4 s, and the first check for overlap at 5 s: the notice still stands here. By
    // 6 s it is gone if the field lies at the bottom, and kept if at the top.
    field.focus();
    expect(document.querySelectorAll('.toast')).toHaveLength(1);
    vi.advanceTimersByTime(2000);
    expect(document.querySelectorAll('.toast')).toHaveLength(left);
  },
);

test('no line of a notice ends within the number of a part', () => {
  ToastActionCreator.displayToast('Declined: Change the oil of pump P-7');
  const [words] = document.querySelectorAll<HTMLElement>('.toast p');
  const path = '//p//text()[contains(., "P-7")]';
  const found = document.evaluate(path, document, null, XPathResult.FIRST_ORDERED_NODE_TYPE).singleNodeValue;
  if (!words || !(found instanceof Text)) throw new Error('There is no notice');
  const number = document.createRange();
  number.setStart(found, found.data.indexOf('P-7'));
  number.setEnd(found, found.length);
  // Tries widths from 200 to 398 px. A number broken over two lines would measure taller, giving a
  // second height.
  const heights = Array.from({ length: 100 }, (_, step) => {
    words.style.width = `${200 + 2 * step}px`;
    return number.getBoundingClientRect().height;
  });
  expect(new Set(heights).size).toBe(1);
});

test('on a tablet a notice leaves the title of a tall dialog free', async () => {
  await page.viewport(1024, 768);
  render(
    createElement(ModalDialog, {
      title: 'Customer signature',
      content: null,
      width: '560px',
      height: '100vh',
    }),
  );
  ToastActionCreator.displayToast('Sent: Technician signature');
  const title = document.createRange();
  // Measures the words of the title, since the heading's box may reach further than they do.
  title.selectNodeContents(document.querySelector('h1') as HTMLElement);
  const toast = document.querySelector('.toast') as HTMLElement;
  expect(title.getBoundingClientRect().right).toBeLessThan(toast.getBoundingClientRect().left);
});
