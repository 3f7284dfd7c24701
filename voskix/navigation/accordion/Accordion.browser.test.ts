/*
 * Tries the accordion where focus, key presses, sliding and the scroll position of the page count.
 * The first two tests draw the markup of the example and know its headers by their first word; the
 * others build sections tall enough to make the page scroll. What is mounted in the body is
 * removed when its test finishes.
 */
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
/**
 * Goes by the class alone, so an open header inside a closed pane is listed too.
 */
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

  // Closing Equipment leaves Cooling marked as open inside it, yet the next arrow goes straight to
  // Notes, past the hidden headers.
  await userEvent.keyboard(' ');
  await expect.poll(shown).toEqual(['Cooling']);
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('Notes');
});

test('a pane that is sent back on its way ends as the last tap asked', async () => {
  const accordion = create();
  const site = accordion.headers.first();
  // The calls do not wait for each other, so the slide is turned round twice: open, close, open.
  // The height shows that the pane did not stop halfway.
  await Promise.all([accordion.toggle(site), accordion.toggle(site), accordion.toggle(site)]);
  expect(shown()).toEqual(['Site']);
  expect(site.next().height()).toBeGreaterThan(20);
});

test('the header that opens stays in sight when a long pane above it closes, unless a script opens it', async () => {
  const section =
    '<div class="accordion-header"><a href="#">Section</a></div><div class="accordion-pane"><div class="accordion-content"><div style="height: 2000px">';
  // The repeated part closes the three elements that a section leaves open. The bottom margin
  // keeps the page long enough to scroll after a pane of 2000 pixels has closed.
  const markup = `<div class="accordion" style="margin-bottom: 3000px">${`${section}</div></div></div>`.repeat(3)}</div>`;
  const accordion = new Accordion($(`<header class="header"></header>${markup}`).appendTo('body').last());
  onTestFinished(() => void $('body').destroy().empty());
  const [, second, third] = accordion.anchors.get() as [HTMLElement, HTMLElement, HTMLElement];
  await accordion.expand(accordion.headers.first());
  second.scrollIntoView();
  second.focus();
  await accordion.expand(accordion.headers.eq(1));
  expect(second.getBoundingClientRect().top).toBeGreaterThanOrEqual(56);
  // Without the focus in the accordion the page is not scrolled to follow, so the closing pane
  // above pulls the third header out over the top edge.
  second.blur();
  third.scrollIntoView();
  await accordion.expand(accordion.headers.eq(2));
  expect(third.getBoundingClientRect().top).toBeLessThan(0);
});

test('who works in a navigation that stays in the window keeps his place in the page', () => {
  const navigation =
    '<nav class="accordion" style="position: sticky; top: 0"><div class="accordion-header"><a href="#">Section</a></div></nav>';
  const accordion = new Accordion(
    $(`<div style="height: 3000px">${navigation}</div>`).appendTo('body').children(),
  );
  onTestFinished(() => void $('body').destroy().empty());
  scrollTo(0, 500);
  accordion.anchors[0]?.focus();
  expect(scrollY).toBe(500);
});
