/*
 * Compares the text keys that the sources use with those in `texts`, and lists what is missing, so
 * that a failure names the key.
 */
import {
  DRAFT_REQUEST,
  TransactionQueueStatus,
  TransactionStatus,
  TransactionType,
} from 'tavrin-common/common/constants';
import { expect, it } from 'vitest';
import { sources } from '../testing/sources';
import { texts } from './texts';

/** An attribute of the document server, not a text. */
const ATTRIBUTE = 'Service_Num';

it('a server can translate every text of the app', () => {
  const keys = texts.map(({ KeyValue }) => String(KeyValue));
  const known = new Set(keys.map((key) => key.toLowerCase()));
  // The part before the first underscore, `Request` for `Request_Draft`. Only literals with such a
  // known beginning are checked, so a wholly new beginning goes unnoticed until one text has it.
  const beginnings = new Set(keys.flatMap((key) => /^[A-Z][A-Za-z]+(?=_)/.exec(key) ?? []));
  const literal = new RegExp(`(?<=')(?:${[...beginnings].join('|')})_\\w+(?=')`, 'g');
  const missing = [...sources()].flatMap(([file, source]) =>
    (source.match(literal) ?? [])
      .filter((key) => key !== ATTRIBUTE && !known.has(key.toLowerCase()))
      .map((key) => `${key} in ${file}`),
  );
  expect(missing).toEqual([]);
});

it('a server can translate each kind and state of a request', () => {
  const words = [
    ...Object.values({ ...TransactionStatus, ...TransactionQueueStatus }).map(
      ({ description }) => description,
    ),
    ...Object.values(TransactionType).map(({ Name }) => Name),
    DRAFT_REQUEST,
  ];
  const known = new Set(texts.map(({ KeyValue }) => KeyValue));
  // Only spaces are taken out and case counts here, unlike above: "Not sent" needs the key
  // `Request_Notsent`.
  expect(words.filter((word) => !known.has(`Request_${word.replaceAll(' ', '')}`))).toEqual([]);
});
