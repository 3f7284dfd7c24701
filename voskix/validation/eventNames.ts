// The attribute "data-validation-events": event names, or a record from rule name to event names.

function recordOf(text: string | undefined): Record<string, string> | undefined {
  return text?.includes('{') ? JSON.parse(text.replaceAll("'", '"')) : undefined;
}

/** The events that validate a field, separated by blanks. */
export function extractEvents(text: string): string {
  const record = recordOf(text);
  if (!record) return text;
  const names = new Set(Object.values(record).flatMap((each) => each.match(/\S+/g) ?? []));
  return [...names].map((name) => `${name}.validate `).join('');
}

/** The rules that ask for an event. */
export function filterValidations(text: string | undefined, eventType?: string): string[] {
  const entries = eventType ? Object.entries(recordOf(text) ?? {}) : [];
  return entries.filter(([, events]) => events.includes(eventType ?? '')).map(([name]) => name);
}
