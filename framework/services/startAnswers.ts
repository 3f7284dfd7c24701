// Checks of the answers from which every start builds its first screen. A malformed one that was kept would break
// each later start too, also those without a network.
import { isRecord } from '../core/isRecord';

type Fields = Readonly<Record<string, unknown>>;

const isListOf = (value: unknown, isEntry: (entry: Fields) => boolean): boolean =>
  Array.isArray(value) && value.every((entry) => isRecord(entry) && isEntry(entry));

/** Whether an element has attributes, none of which is a record or a list: screens draw them as they are. */
function hasAttributes(element: unknown, texts: readonly string[] = []): boolean {
  const attributes = isRecord(element) && element['@attributes'];
  return (
    isRecord(attributes) &&
    Object.values(attributes).every((value) => value === null || typeof value !== 'object') &&
    texts.every((name) => typeof attributes[name] === 'string')
  );
}

export const isFeatureList = (body: unknown): boolean =>
  isListOf(body, ({ FeatureID }) => typeof FeatureID === 'string');

/** Whether an answer is a start menu. No menu at all passes: it is the server's answer to a user whose role has none. */
export const isStartMenu = (body: unknown): boolean =>
  isListOf(
    body ?? [],
    (entry) =>
      hasAttributes(entry, ['name', 'type']) &&
      [entry.filter, entry.dir].every((part) => part === undefined || part === null || hasAttributes(part)),
  );
