import type { ServerResponse } from '../../core/types';

const OK = 200;

/** What the server says in its answer, which is a record or its JSON text. */
function messageOf(answer: unknown): string {
  try {
    const { Error: text, Title } = Object(typeof answer === 'string' ? JSON.parse(answer) : answer);
    return String(text ?? Title ?? '');
  } catch {
    return '';
  }
}

/** Why a queued change was refused, as the technician reads it on the record. */
export function outcomeText({ status, statusText, body, responseText, Error: text }: ServerResponse): string {
  if (status === undefined) return text || 'Error';
  const message = messageOf(body || responseText);
  if (status === OK) return message || 'Error';
  return [statusText, message].filter(Boolean).join(': ') || 'Network Error';
}
