import type { ServerResponse } from '../../core/types';

const OK = 200;

/** What the server says in its answer, which is a record or its JSON text. */
function messageIn(answer: unknown): string {
  try {
    const { Error: text, Title } = Object(typeof answer === 'string' ? JSON.parse(answer) : answer);
    return String(text ?? Title ?? '');
  } catch {
    return '';
  }
}

/** Why a queued change was refused, as the technician reads it on the record. */
export function outcomeText(response: ServerResponse): string {
  const { status, statusText, body, responseText } = response;
  if (status === undefined) return response.Error || 'Error';
  const message = messageIn(body || responseText);
  if (status === OK) return message || 'Error';
  return [statusText, message].filter(Boolean).join(': ') || `Error ${status}`;
}
