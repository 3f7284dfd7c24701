import { expect, test } from 'vitest';
import { logText } from './logText';

const SECRET = 'hunter2+/=';

test.each([
  ['a header', { headers: { Authorization: `Basic ${SECRET}` } }],
  ['a header value in a text', `sent with Bearer ${SECRET}`],
  ['a form', `grant_type=refresh_token&refresh_token=${SECRET}`],
  ['an address', `https://tina:${encodeURIComponent(SECRET)}@g/oauth?code=${SECRET}&state=1`],
  ['an error', new Error(`https://g?access_token=${SECRET} failed`)],
  ['a body as text', { data: JSON.stringify({ user: 'tina', password: SECRET }) }],
  ['a text in a text', JSON.stringify(JSON.stringify({ Password: SECRET }))],
  ['a gateway record', `{"ci":"id", "cs":"${SECRET}"}`],
])('%s shows no credentials', (_, value) => {
  expect(logText(value)).not.toContain('hunter2');
});

test('what helps to understand a failure stays, pictures are shortened', () => {
  const body = { url: 'https://g/item?id=7', code: 500, token: 'x', base64: 'A'.repeat(1e6) };
  const text = logText(body);
  expect(text).toContain('{"url":"https://g/item?id=7","code":500,"token":"***"');
  expect(text.length).toBeLessThan(1200);
  expect(logText(undefined)).toBe('undefined');
});
