import type { ListDefinition } from '../lists/ListDefinition';
import type { Field } from './formXml';

type More = Readonly<Record<string, string | number>>;

export const mandatory = { mandatory: 1 };
export const readOnly = { readonly: 1 };

/** Extra rules of a field: a kind and JSON, whose quotes are escaped so that it can stand in an attribute. */
export const rules = (kind: string, data: unknown): More => ({
  userdefineddata: `VOKL@${kind}=${JSON.stringify(data).replaceAll('%', '%25').replaceAll('"', '%22')}`,
});

const field =
  (type: string, dbtype: string, usual: More = {}) =>
  (name: string, label: string, more: More = {}): Field => ({
    name,
    label,
    attributes: { type, dbtype, ...usual, ...more },
  });

export const text = field('SingleLineTextBox', 'char', { length: 60 });
export const longText = field('MultiLineTextBox', 'char', { length: 250 });
export const wholeNumber = field('SingleLineTextBox', 'int', { length: 10 });
export const decimalNumber = field('SingleLineTextBox', 'double', { length: 15 });
export const notebook = field('NotebookControl', 'binary');
export const dateTime = field('DateTimeControl', 'datetime', {
  istimeenabled: 1,
  interval: 1,
  minuteinterval: 5,
});
export const date = field('DateTimeControl', 'datetime', { istimeenabled: 0 });

/** One of the codes of a group. */
export const choice = (name: string, label: string, codegroupid: string, more: More = {}): Field =>
  field('ComboBox', 'char', { codegroupid })(name, label, more);

/** A row picked from tables on the device. */
export const picked = (name: string, label: string, from: unknown, more: More = {}): Field =>
  field('BrowseControl', 'char', rules('Browse', from))(name, label, more);

/** A list of records that belong to the form's own. */
export const list = (name: string, label: string, { id }: Pick<ListDefinition, 'id'>): Field =>
  field('FilterListControl', 'char', { filtergroupid: id })(name, label);

/** The same, with columns that are typed into where they stand. */
export const editableList = (
  name: string,
  label: string,
  { id }: Pick<ListDefinition, 'id'>,
  columns: readonly string[],
): Field =>
  field('EditableFilterControl', 'char', {
    filtergroupid: id,
    ...rules('EditFilterList', { Col: columns.length === 1 ? columns[0] : columns }),
  })(name, label);

/** What was done on the equipment before. */
export const serviceHistory = field('ServiceHistoryControl', 'char');
