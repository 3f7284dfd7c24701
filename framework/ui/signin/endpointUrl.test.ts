import { expect, test } from 'vitest';
import { formatHttpSlashes, isBlockedByBrowser, isEndpointURLValid } from './endpointUrl';

test.each([
  [' https:/host/REST/ ', 'https://host/REST'],
  ['HTTPS:\\\\host\\REST', 'https://host/REST'],
  ['http:////host:8080//tenant///REST', 'http://host:8080/tenant/REST'],
  ['https://host/?next=http://other', 'https://host/?next=http://other'],
])('the slashes of "%s"', (typed, stored) => {
  expect(formatHttpSlashes(typed)).toBe(stored);
  expect(isEndpointURLValid(stored)).toBe(true);
});

test.each(['', 'https:', 'host/REST', 'ftp://host', 'https://mlind:demo@host'])(
  '"%s" is no server',
  (url) => {
    expect(isEndpointURLValid(url)).toBe(false);
  },
);

test('a page from HTTPS reaches plain HTTP on its own machine only', () => {
  const page = 'https://app.test/';
  const isBlocked = (url: string, from = page) => isBlockedByBrowser(url, from);
  expect(isBlocked('http://host/REST')).toBe(true);
  expect(isBlocked('http://host/REST', 'http://app.test/')).toBe(false);
  expect(isBlocked('http://localhost:5173/REST')).toBe(false);
  expect(isBlocked('https://host/REST')).toBe(false);
});
