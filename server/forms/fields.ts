import { type DemoTable, DemoTableIDs } from '../data/tables';
import type { ListDefinition } from '../lists/ListDefinition';
import type { Attributes, Field, Group } from './formXml';
import { fromUser, rules } from './rules';

type List = Pick<ListDefinition, 'id'>;

export const mandatory = { mandatory: 1 };
export const readOnly = { readonly: 1 };

const field =
  (type: string, dbtype: string, usual: Attributes = {}) =>
  (name: string, label: string, more: Attributes = {}): Field => ({
    name,
    label,
    attributes: { type, dbtype, ...usual, ...more },
  });

/** Clients make an address, phone or e-mail field of it by the column's name. */
export const text = field('SingleLineTextBox', 'char', { length: 60 });
export const longText = field('MultiLineTextBox', 'char', { length: 250 });
export const wholeNumber = field('SingleLineTextBox', 'int', { length: 10 });
export const decimalNumber = field('SingleLineTextBox', 'double', { length: 15 });
/** A number with buttons for one more and one less. */
export const quantity = field('QuantityControl', 'double', { length: 6 });
export const checkBox = field('CheckBox', 'int');
export const notebook = field('NotebookControl', 'binary');
export const file = field('FileControl', 'binary');
export const dateTime = field('DateTimeControl', 'datetime', {
  istimeenabled: 1,
  interval: 1,
  minuteinterval: 5,
});
export const date = field('DateTimeControl', 'datetime', { istimeenabled: 0 });
/** A moment that is chosen by how long it lies before the `StartDATE` of the same table. */
export const reminder = field('ReminderControl', 'datetime');
/** A user, stored as their `SalesPersonIdentifier`. */
export const salesPerson = field('SalesPersonControl', 'char');
/** A user, stored as their `UserAlias`. */
export const responsible = field('ResponsibleControl', 'char');

/** One of the codes of a group. */
export const choice = (name: string, label: string, codegroupid: string, more: Attributes = {}): Field =>
  field('ComboBox', 'char', { codegroupid })(name, label, more);

/** A combo box over the rows of a table on the device; with `Switch`, another column says which table. */
export const rowChoice = (name: string, label: string, from: object, more: Attributes = {}): Field =>
  field('ComboBox', 'char', rules('Browse', from))(name, label, more);

/** A row picked from tables on the device. */
export const picked = (name: string, label: string, from: object, more: Attributes = {}): Field =>
  field('BrowseControl', 'char', rules('Browse', from))(name, label, more);

/** Who has reported the record, by name: the signed-in user unless somebody else has. `key` is the column that stands for a user. */
export const reporter = (name: string, label: string, key: 'PrimaryKey' | 'EmployeeNumber'): Field => {
  const users = { Tbl: 'CRMUser', Col: ['CRMUser.FirstName', 'CRMUser.Surname'], Pk: `CRMUser.${key}` };
  return picked(name, label, users, { ...readOnly, ...fromUser(key, users) });
};

/** The key of a record of another table, whose rows are named by themselves. */
export const relation = (
  name: string,
  label: string,
  [own, related]: readonly [DemoTable, DemoTable],
  how: object = {},
): Field =>
  field('RelationControl', 'char')(name, label, {
    subtableid1: DemoTableIDs[related],
    subtableid2: DemoTableIDs[own],
    ...rules('Browse', how),
  });

/** A row picked from a list of the server; its columns are written into the record. */
export const onlineBrowse = (name: string, label: string, { id }: List, how: object): Field =>
  field('OnlineFilterBrowseControl', 'char', rules('Browse', how))(name, label, { filtergroupid: id });

/** A record found in a search index of the server. */
export const onlineSearch = (name: string, label: string, how: object): Field =>
  field('OnlineFilterBrowseControl', 'char', rules('Search', how))(name, label);

/** A list of records that belong to the form's own. */
export const list = (name: string, label: string, { id }: List): Field =>
  field('FilterListControl', 'char', { filtergroupid: id })(name, label);

/** A child list with columns that are typed into where they stand; `beside` is shown next to the first. */
export const editableList = (
  name: string,
  label: string,
  { id }: List,
  columns: readonly string[],
  beside?: string,
): Field =>
  field('EditableFilterControl', 'char', {
    filtergroupid: id,
    ...rules('EditFilterList', {
      Col: columns.length === 1 ? columns[0] : columns,
      ReadOnlyRightColumn: beside,
    }),
  })(name, label);

/** A list to choose from: devices fetch it once for all records. `Grp` and `Lbl` are keys of texts. */
export const browseList = (name: string, label: string, { id }: List, Grp: string, Lbl: string): Field =>
  field('FilterBrowseControl', 'char', rules('Browse', { Grp, Lbl }))(name, label, { filtergroupid: id });

/** A list that a statement reads from the tables on the device. */
export const sqlList = (name: string, label: string, how: { sql: string } & Record<string, unknown>): Field =>
  field(
    'SqlListControl',
    'char',
    rules('SqlList', { ...how, sql: how.sql.replace(/\s+/g, ' ') }),
  )(name, label);

/** What was done on the equipment before. */
export const serviceHistory = field('ServiceHistoryControl', 'char');

/** A tab that holds nothing but these lists. */
export const tabOf = (title: string, ...fields: readonly Field[]): Group => ({
  title,
  sections: [{ title: '', fields }],
});
