// The forms of the answers that are kept for work without a network. One that lacks its form counts as no answer: kept,
// it would break its screen until the server is heard again, or for good.
import { StringUtils } from '../common/utils/StringUtils';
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

export const isList = (body: unknown): boolean => body === null || Array.isArray(body);
/** Whether an answer is a record, or says that there is none. */
export const isRecordOrNone = (body: unknown): boolean => body === null || isRecord(body);
/** Whether an answer is a stored record, which has its key, or says that there is none. A gateway's own words are neither. */
export const isStoredRecord = (body: unknown): boolean =>
  body === null || (isRecord(body) && ('PrimaryKey' in body || !Object.keys(body).length));

/** Whether an answer is a list of records, each with the id of its table. */
export const isRecordList = (body: unknown): boolean =>
  isListOf(body, ({ TableID, Value }) => typeof TableID === 'string' && isRecord(Value));

/** Whether an answer is a record that says something. An empty one would replace what is known by nothing. */
export const isFilledRecord = (body: unknown): boolean => isRecord(body) && Object.keys(body).length > 0;
/** Whether an answer has the number of each status, or what may follow it. A gateway's own words have neither. */
export const isStatusList = (body: unknown): boolean =>
  isFilledRecord(body) && Object.values(Object(body)).every((number) => Number.isFinite(Number(number)));
export const isStatusFlow = (body: unknown): boolean =>
  isFilledRecord(body) && Object.values(Object(body)).every(isList);

/** Whether an answer gives ids by name. A server that has none may write them as an empty list. */
export const isIdMap = (body: unknown): boolean =>
  body === null ||
  (Array.isArray(body) && !body.length) ||
  (isRecord(body) && Object.values(body).every((id) => /^[\da-f-]{36}$/i.test(String(id))));
/** Whether an answer has the empty records from which new ones are made that belong together. */
export const isTemplateList = (body: unknown): boolean =>
  isRecordList(body) && (body as readonly unknown[]).length > 0;

const hasList = (name: string) => (body: unknown) => isRecord(body) && Array.isArray(body[name]);
export const isListLayout = hasList('ColumnList');
export const isListContent = hasList('FilterRow');
export const isListMetadata = hasList('SubFilterList');
/** Whether an answer is a page of the office's log. A network's own words must not pass for one without refusals. */
export const isLogPage = (body: unknown): boolean =>
  isRecord(body) && (body.NoOfRecords === 0 || Array.isArray(body.TransactionList));
/** Whether an answer is that of a search for documents. A server that has found none may leave out the empty list. */
export const isDocumentSearch = (body: unknown): boolean =>
  isRecord(body) &&
  isRecord(body.items) &&
  (Array.isArray(body.items.item) || Number(body.items.searchCount ?? Number.NaN) === 0);

export const isNumber = (body: unknown): boolean => StringUtils.isNumeric(body);
/** Whether an answer tells the facility's settings for reports, or that it has none. */
export const isReportingSettings = (body: unknown): boolean => body === null || isFilledRecord(body);
/** Whether an answer tells if opportunities are numbered. */
export const isNumberSetting = (body: unknown): boolean => isRecord(body) && 'Enabled' in body;

export const isFeatureList = (body: unknown): boolean =>
  isListOf(body, ({ FeatureID }) => typeof FeatureID === 'string');

/** Whether an answer is a document of settings; it may be empty. */
export const isSettingsFile = (body: unknown): boolean => isRecord(body) && 'FileData' in body;

/** Whether an answer is a start menu. No menu at all passes: it is the server's answer to a user whose role has none. */
export const isStartMenu = (body: unknown): boolean =>
  isListOf(
    body ?? [],
    (entry) =>
      hasAttributes(entry, ['name', 'type']) &&
      [entry.filter, entry.dir].every((part) => part === undefined || part === null || hasAttributes(part)),
  );
