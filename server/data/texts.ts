import type { StoredRecord } from '../store/Table';
import { other } from './keys';
import englishTexts from './texts.json';

/** All texts of the app, by key: `texts.json` is the place to add some. */
export const texts: readonly StoredRecord[] = Object.entries(englishTexts).map(
  ([KeyValue, Description], index) => ({ PrimaryKey: other(100_000 + index), KeyValue, Description }),
);
