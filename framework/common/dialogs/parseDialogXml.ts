/*
 * Reads a form in two steps: `xmlParser` turns the text into nested records, then one small
 * function per kind of element picks out what the app needs. `elements` finds the children and
 * `attributesOf` their attributes, so the functions above them need no checks for missing nodes.
 * Only the main table is required.
 */
import { type XmlRecord, type XmlValue, xmlParser } from '../../core/codec/xmlParser';
import type {
  DialogDefinition,
  DialogField,
  DialogGroup,
  DialogSection,
  DialogTable,
  DialogTrigger,
} from '../records/dialogs';

/** The server's XML of a detail form as a record. What may repeat is a list, also with one element or none. */
export function parseDialogXml(xmlText: string): DialogDefinition {
  const { dialog } = xmlParser.xmlToJson(xmlParser.textToXml(xmlText));
  const [mainTable] = elements(dialog, 'maintables', 'table');
  if (!mainTable) throw new Error('The form names no main table');
  return {
    maintables: { table: toTable(mainTable) },
    subtables: { table: elements(dialog, 'subtables', 'table').map(toTable) },
    groups: { group: elements(dialog, 'groups', 'group').map(toGroup) },
    triggers: elements(dialog, 'triggers', 'trigger').map(toTrigger),
  };
}

const isRecord = (value: XmlValue | undefined): value is XmlRecord =>
  typeof value === 'object' && !Array.isArray(value);

/** The elements on that path below the node, however many there are on each level. */
function elements(node: XmlValue | undefined, ...path: readonly string[]): XmlRecord[] {
  // For "groups", "group" it starts with the dialog, goes to its `groups` record, then to the
  // groups in it. `flat` makes a single record and an array of them alike; a missing name gives an
  // empty list, and plain text is filtered out.
  return path.reduce<XmlRecord[]>(
    (parents, name) => parents.flatMap((parent) => [parent[name] ?? []].flat().filter(isRecord)),
    isRecord(node) ? [node] : [],
  );
}

/** Readers rely on the named ones: a missing one is empty. */
function attributesOf<const K extends string>(
  node: XmlRecord,
  ...names: readonly K[]
): Record<K, string> & Partial<Record<string, string>> {
  // The node's own attributes are spread over these blanks, so a blank remains only where the XML
  // has none.
  const missing = Object.fromEntries(names.map((name) => [name, ''])) as Record<K, string>;
  return { ...missing, ...(node['@attributes'] as Partial<Record<string, string>> | undefined) };
}

const toTable = (node: XmlRecord): DialogTable => ({ '@attributes': attributesOf(node, 'name', 'tableid') });
const toField = (node: XmlRecord): DialogField => ({ '@attributes': attributesOf(node, 'name', 'type') });
/**
 * `toSection` is a constant declared further down; that works because it is read only when a form
 * is parsed.
 */
const toGroup = (node: XmlRecord): DialogGroup => ({
  '@attributes': attributesOf(node, 'id', 'translatedname'),
  section: elements(node, 'section').map(toSection),
});
const toSection = (node: XmlRecord): DialogSection => ({
  '@attributes': attributesOf(node, 'id', 'translatedname'),
  fields: { field: elements(node, 'fields', 'field').map(toField) },
});

function toTrigger(node: XmlRecord): DialogTrigger {
  // A missing operator comes back empty and so counts as "and". The event is cast, not checked.
  const { event, operator } = attributesOf(node, 'event', 'operator');
  return {
    event: event as DialogTrigger['event'],
    operator: operator === 'or' ? 'or' : 'and',
    conditions: elements(node, 'condition').map((condition) => attributesOf(condition, 'column', 'operator')),
    setters: elements(node, 'setter').map((setter) => {
      // `type` is taken out only to narrow its type; other attributes, such as `value`, pass
      // through.
      const { type, ...rest } = attributesOf(setter, 'type', 'action');
      return { ...rest, type: type as DialogTrigger['setters'][number]['type'] };
    }),
  };
}
