import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import { SAMPLE_DATA } from '../../examples/Example';
import '../../locale/english';
import { Accordion } from './Accordion';
import example from './Accordion.example';

function create(): Accordion {
  const accordion = new Accordion($(example.draw(SAMPLE_DATA) as string).appendTo('body'));
  onTestFinished(() => void $('body').destroy().empty());
  return accordion;
}
const focused = () =>
  $(document.activeElement ?? [])
    .closest('.accordion-header')
    .children('a')
    .text()
    .split(' ')[0];
const shown = () => [...$('.accordion-header.is-expanded > a')].map((each) => each.textContent.split(' ')[0]);

test('is worked by the keyboard alone', async () => {
  create();
  await userEvent.tab();
  const steps = [
    ['{ArrowUp}', 'Notes'],
    ['{ArrowUp} ', 'Equipment'],
    ['{ArrowDown}{Enter}', 'Cooling'],
    ['{ArrowDown}', 'Circulation'],
    ['{ArrowDown}', 'Notes'], // past the disabled header
    ['{ArrowUp}{Shift>}{ArrowUp}{/Shift}', 'Equipment'],
  ];
  for (const [keys = '', header] of steps) {
    await userEvent.keyboard(keys);
    expect(focused(), keys).toBe(header);
  }
  expect(shown()).toEqual(['Equipment', 'Cooling']);

  await userEvent.keyboard(' ');
  await expect.poll(shown).toEqual(['Cooling']);
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('Notes');
});

test('a pane that is sent back on its way ends as the last tap asked', async () => {
  const accordion = create();
  const site = accordion.headers.first();
  await Promise.all([accordion.toggle(site), accordion.toggle(site), accordion.toggle(site)]);
  expect(shown()).toEqual(['Site']);
  expect(site.next().height()).toBeGreaterThan(20);
});
