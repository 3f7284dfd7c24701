/*
 * Sends one request straight into a demo server's fetch, with no network between, and flattens the
 * answer for expectations.
 */
import type { DemoServer } from '../server';

export const basic = (user: string, password = 'demo'): string => `Basic ${btoa(`${user}:${password}`)}`;

export interface Answer {
  readonly status: number;
  readonly statusText: string;
  readonly text: string;
  /** The text read as JSON, when it is JSON. */
  readonly body: unknown;
  readonly headers: Headers;
  readonly transaction: string | null;
}

/**
 * Pages and empty answers are no JSON; undefined spares the tests an exception.
 */
const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/** One request of the demo technician: `ask(server, 'POST /REST/ServiceLine/Save', {}, record)`. */
export async function ask(
  server: Pick<DemoServer, 'fetch'>,
  line: string,
  headers: Record<string, string> = {},
  body?: unknown,
): Promise<Answer> {
  const [method = 'GET', path = '/'] = line.split(' ');
  // Headers that are given come last and so replace the usual sign-in. A text is sent as it
  // stands, other bodies as JSON.
  const response = await server.fetch(
    new Request(`http://localhost${path}`, {
      method,
      headers: { Authorization: basic('mlind'), ...headers },
      body: typeof body === 'string' || body === undefined ? body : JSON.stringify(body),
    }),
  );
  // A body can be read only once, so the JSON is parsed from this text.
  const text = await response.text();
  return {
    status: response.status,
    statusText: response.statusText,
    text,
    body: parsed(text),
    headers: response.headers,
    transaction: response.headers.get('TavrinCore-TransactionID'),
  };
}
