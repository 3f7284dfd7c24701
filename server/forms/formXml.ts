import { type DemoTable, DemoTableIDs } from '../data/tables';
import type { IsOn } from '../switches/Switchboard';

export type Attributes = Readonly<Record<string, string | number>>;

export interface Field {
  readonly name: string;
  readonly label: string;
  readonly attributes: Attributes;
  /** Whether the form has this field with the features that are on. Absent: always. */
  readonly isThere?: (isOn: IsOn) => boolean;
}
export interface Section {
  /** The id by which triggers name this section; needed only if one does. */
  readonly id?: string;
  readonly title: string;
  /** A collapsible section starts closed. */
  readonly isCollapsible?: boolean;
  readonly fields: readonly Field[];
}
export interface Group {
  /** The id by which clients recognise this tab; needed only if they do. */
  readonly id?: string;
  readonly title: string;
  /** The only tab of a new record; existing ones don't show it. */
  readonly isQuickEntry?: boolean;
  /** Whether the form has this tab with the features that are on. Absent: always. */
  readonly isThere?: (isOn: IsOn) => boolean;
  readonly sections: readonly Section[];
}
type Setter = Readonly<
  | { type: 'column'; name: string; action: string; value?: string }
  | { type: 'group' | 'section'; id: string; action: string }
>;
export type Condition = Readonly<{ column: string; operator: string; value?: string }>;
export interface Trigger {
  readonly event: 'onload' | 'postcommit' | 'onchanged';
  /** All of several conditions must hold. */
  readonly when: Condition | readonly Condition[];
  readonly set: readonly Setter[];
}
export interface Form {
  readonly name: string;
  readonly mainTable: DemoTable;
  /** Give two sub-tables or more: a single one would reach clients as a record, not as a list. */
  readonly subTables: readonly DemoTable[];
  readonly groups: readonly Group[];
  readonly triggers?: readonly Trigger[];
}

const escaped = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

function tag(name: string, attributes: Attributes, children: readonly string[] = []): string {
  const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${escaped(String(value))}"`);
  return children.length
    ? `<${name}${written.join('')}>${children.join('')}</${name}>`
    : `<${name}${written.join('')}/>`;
}

const wrapped = (name: string, children: readonly string[]): string => tag(name, {}, children);
const tableTag = (name: DemoTable): string => tag('table', { name, tableid: DemoTableIDs[name] });

/** The layout of a detail form as clients read it. `newId` gives the ids that the form leaves open. */
export function formXml(form: Form, newId: () => string): string {
  const sectionTag = ({ id = newId(), title, isCollapsible = false, fields }: Section): string =>
    tag('section', { id, translatedname: title, columns: 2, collapsible: String(isCollapsible) }, [
      wrapped(
        'fields',
        fields.map(({ name, label, attributes }) =>
          tag('field', {
            name,
            columnid: newId(),
            translatedname: label,
            mandatory: 0,
            readonly: 0,
            length: 0,
            ...attributes,
          }),
        ),
      ),
    ]);
  const groups = form.groups.map(({ id = newId(), title, isQuickEntry = false, sections }) =>
    tag('group', { id, translatedname: title, quickentry: String(isQuickEntry) }, sections.map(sectionTag)),
  );
  const triggers = (form.triggers ?? []).map(({ event, when, set }) =>
    tag('trigger', { event, operator: 'and' }, [
      ...[when].flat().map((condition) => tag('condition', condition)),
      ...set.map((setter) => tag('setter', setter)),
    ]),
  );
  return wrapped('dialog', [
    wrapped('maintables', [tableTag(form.mainTable)]),
    wrapped('subtables', form.subTables.map(tableTag)),
    wrapped('groups', groups),
    wrapped('triggers', triggers),
  ]);
}
