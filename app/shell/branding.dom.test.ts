/*
 * Feeds the branding module addresses and server answers on a signed-in device, then reads what it
 * left in the body's style properties and in localStorage. Each test starts with `branded`, which
 * clears the style first, as the tests of one file share the document.
 */
import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { expect, test, vi } from 'vitest';

async function branded() {
  const { server, start, during } = await newDevice();
  // The stub takes everything that begins with var(, as a browser does, so such a value can be
  // refused only by the module's own pattern.
  vi.stubGlobal('CSS', { supports: (_: string, value: string) => /^(#\w{6}$|var\()/.test(value) });
  document.body.removeAttribute('style');
  const { signIn } = await start();
  await signIn();
  const { takeFromAddress, takeFromServer } = await import('./branding');
  const answer = async (body: unknown) => {
    server.failures.order({ on: '/Branding/', failure: { kind: 'otherAnswer', body } });
    await during(takeFromServer());
  };
  const colours = () => [
    document.body.style.getPropertyValue('--brandingcolor'),
    document.body.style.getPropertyValue('--brandingbackgroundcolor'),
  ];
  return { takeFromAddress, answer, colours };
}

test('the address that opens the app may carry colours, and nothing else gets into the styles', async () => {
  const { takeFromAddress, colours } = await branded();
  takeFromAddress('app://open?brandingColor=%23ffffff&BRANDINGBACKGROUNDCOLOR=#102030&other=1');
  expect(colours()).toEqual(['#ffffff', '#102030']);
  // What is refused here leaves the earlier colours standing, since `showColours` sets properties
  // and never removes one.
  takeFromAddress('app://open?brandingcolor=url(https://elsewhere.test)&brandingbackgroundcolor=null');
  takeFromAddress('app://open?brandingcolor=var(--x,url(https://elsewhere.test))');
  takeFromAddress('app://open?logourl=https://elsewhere.test/logo.png');
  expect([localStorage.getItem('brandingcolor'), localStorage.getItem('logourl')]).toEqual(['#ffffff', null]);
  takeFromAddress('app://open');
  // A lone "%" makes `decodeURIComponent` throw, while the address before it has no "?" at all.
  // Both end before anything is stored.
  takeFromAddress('app://open?%');
  expect(colours()).toEqual(['#ffffff', '#102030']);
});

test('the server sends colours and a logo; without news all stays', async () => {
  const { answer, colours } = await branded();
  const mark = '<svg>Ä</svg>';
  const ImageData = Buffer.from(mark).toString('base64');
  await answer({
    ImageData,
    ImageSuffix: 'svg',
    FontColor: '#fefefe',
    BackgroundColor: '#010101',
    UpdatedDATE: 7,
  });
  expect(colours()).toEqual(['#fefefe', '#010101']);
  // The Ä takes two bytes in UTF-8, so the logo comes out right only if the decoded bytes are read
  // as UTF-8.
  expect(localStorage.getItem('logourl')).toBe(`data:image/svg+xml;utf8,${encodeURIComponent(mark)}`);
  // An empty answer returns before the first setter, so the date 7 stays, kept as text.
  await answer(null);
  expect(localStorage.getItem('brandingLastUpdateDate')).toBe('7');
  await answer({ FontColor: '#aaaaaa' });
  expect(localStorage.getItem('logourl')).toBe('');
});
