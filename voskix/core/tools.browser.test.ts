/*
 * Tests the helpers that depend on real focus, layout, transitions, scrolling and the clipboard,
 * which need a browser. Each test adds its own markup to the body, and the body is emptied after
 * each one. Waiting is done on events or promises where there are any, so a helper that never
 * finishes shows up as a timeout.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import './animation';
import { waitForTransitionEnd } from './animation';
import { copyToClipboard } from './clipboard';
import './hidefocus/HideFocus';
import { getHiddenSize } from './measure';
import { smoothScrollTo } from './smoothScrollTo';

afterEach(() => void $('body').empty());
const add = (markup: string) => $(markup).appendTo('body');
/**
 * Listening begins when this is called, not when it is awaited, so an event that was triggered
 * before the call is missed.
 */
const heard = (element: JQuery, event: string) => new Promise((done) => element.one(event, done));

test('the focus ring shows for the keyboard only', async () => {
  const host = add(
    '<button>One</button><button>Two</button><input id="c" type="checkbox" class="checkbox"><label for="c">Check</label>',
  );
  const controls = host.filter('button, input').hideFocus();
  // A ring counts as shown where the class `hide-focus` is absent.
  const rings = () => controls.get().map((each) => !each.classList.contains('hide-focus'));
  await userEvent.click(page.getByText('One'));
  expect(rings()).toEqual([false, false, false]);
  await userEvent.tab();
  expect(rings()).toEqual([false, true, false]);
  await userEvent.tab();
  expect(rings()).toEqual([false, false, true]);
  // The click lands on the label and the browser passes the focus on to the checkbox, which must
  // still count as use of the mouse.
  await userEvent.click(page.getByText('Check'));
  expect(document.activeElement?.id).toBe('c');
  expect(rings()).toEqual([false, false, false]);
  await userEvent.tab({ shift: true });
  expect(rings()).toEqual([false, true, false]);
});

test(':focusable', () => {
  // What must not be found is marked "-" or has no text, so a wrong match shows in the list. An
  // input is out through its fieldset too, and an empty `tabindex` does not count.
  const part = add(
    '<div><a>1</a><input disabled><fieldset disabled><input></fieldset><p tabindex="-1">2</p><p tabindex>-</p>' +
      '<div style="visibility: hidden"><button>-</button></div><div style="display: none"><button>-</button></div>' +
      '<map name="m"><area href="#" alt="3"><area alt="-"></map><img usemap="#m" alt=""></div>',
  );
  const found = part.find(':focusable').get();
  expect(found.map((each) => each.textContent || each.getAttribute('alt'))).toEqual(['1', '2', '3']);
});

test('a hidden element is measured as if it were shown, and left as it was', () => {
  // The `!important` rule beats a plain inline `display`, so showing the element for a moment has
  // to overrule that as well.
  const part = add(
    '<div style="display: none; width: 300px"><style>.none { display: none !important }</style>' +
      '<div class="none" style="height: 40px; padding: 5px; margin: 3px"></div></div>',
  );
  const before = part.html();
  const inner = part.find('div');
  // The width is what the parent's 300 leaves: less 2 * 5 padding and 2 * 3 margin, 284. The
  // height of 40 grows to 50 with padding, and to 56 with margin.
  expect(getHiddenSize(inner)).toMatchObject({
    width: 284,
    height: 40,
    innerHeight: 50,
    outerHeight: 50,
    padding: { top: '5px' },
  });
  expect(inner.getHiddenSize({ includeMargin: true }).outerHeight).toBe(56);
  expect(part.html()).toBe(before);
  expect(part.is(':hidden')).toBe(true);
});

test('opens to its content, and closing takes over from a half-open one', async () => {
  const part = add('<div style="height: 0; overflow: hidden"><div style="height: 100px"></div></div>');
  const events: string[] = [];
  part.on('animateopencomplete animateclosedcomplete', ({ type }) => events.push(type));
  part.animateOpen({ timing: 60 });
  expect(part.isAnimating()).toBe(true);
  await heard(part, 'animateopencomplete');
  // The height ends as `auto` and not as 100px, so the element can follow its content later.
  expect([part.height(), part[0]?.style.height, part.isAnimating()]).toEqual([100, 'auto', false]);

  // Each call replaces the one before while it is under way, so just the last may report its end.
  part.animateClosed({ timing: 50 });
  part.animateOpen({ timing: 50 });
  part.animateClosed({ timing: 80 });
  await heard(part, 'animateclosedcomplete');
  // Outlasts the timings of the replaced calls, so that a late event from one of them would still
  // be caught in `events`.
  await new Promise((done) => setTimeout(done, 100));
  expect(part.height()).toBe(0);
  expect(events).toEqual(['animateopencomplete', 'animateclosedcomplete']);

  part.hide().animateOpen({ distance: 30 });
  expect(part[0]?.style.height).toBe('30px');
});

test('waits for a running transition, and not for one that never comes', async () => {
  const part = add('<div style="width: 10px; transition: width 60ms"></div>');
  // Nothing is changing yet, so this has to resolve by itself.
  await waitForTransitionEnd(part, 'width');
  // Forces a layout: a transition needs a start value that the browser has already worked out,
  // here 10px.
  part[0]?.getBoundingClientRect();
  part.css('width', 200);
  await waitForTransitionEnd(part, 'width');
  expect(part.width()).toBe(200);
});

test('scrolls sideways, as far as it goes, until the user does', async () => {
  const box = add(
    '<div style="width: 100px; overflow: auto"><div style="width: 1000px; height: 9px"></div></div>',
  );
  // Without a duration the first step runs at once and covers the whole way, so the position can
  // be read without waiting.
  void smoothScrollTo(box, 50);
  expect(box.scrollLeft()).toBe(50);
  await smoothScrollTo(box, 100, 50);
  expect(box.scrollLeft()).toBe(150);
  // The content is 1000 wide in a box of 100, so scrolling ends at 900 and the promise resolves
  // there, far short of the distance.
  await smoothScrollTo(box, 5000, 50);
  expect(box.scrollLeft()).toBe(900);
  const scroll = smoothScrollTo(box, -500, 1000);
  // The next step finds another position than the one it left, takes it for the user's and
  // rejects.
  box.scrollLeft(10);
  await expect(scroll).rejects.toBeUndefined();
  expect(smoothScrollTo(box, 5, -1).state()).toBe('rejected');
});

test('the browser tells which style properties it knows', () => {
  const known = ['animation', 'animation-name', 'sparkle'].map((name) => $.fn.cssPropSupport(name));
  expect([...known, $('body').transitionEndName()]).toEqual([true, true, false, 'transitionend']);
});

test('copying leaves the focus where it was', async () => {
  const input = add('<input>');
  await userEvent.click(input[0] as HTMLElement);
  expect(copyToClipboard('text')).toBe(true);
  expect(document.activeElement).toBe(input[0]);
  // Pasting proves both things at once: the clipboard holds the text, and the input still takes
  // what is typed.
  await userEvent.paste();
  expect(input.val()).toBe('text');
});
