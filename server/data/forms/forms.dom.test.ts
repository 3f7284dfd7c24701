/*
 * Checks the generated forms by parsing their XML with the same shared functions that clients use,
 * then comparing the names in them with the tables, lists and codes that exist. Each check
 * collects the offenders and expects an empty list, so a failure prints the wrong names
 * themselves.
 */
import { EMPTY_GUID } from 'tavrin-common/common/constants/ids';
import { parseDialogXml } from 'tavrin-common/common/dialogs/parseDialogXml';
import { readUserDefinedData } from 'tavrin-common/common/dialogs/userDefinedData';
import { describe, expect, it } from 'vitest';
import { codes } from '../codes';
import { lists } from '../lists';
import { tables } from '../tables';
import { dialogs } from '.';

const hasColumn = (name: string): boolean => {
  // PrimaryKey is added by hand because the columns of a table do not list it. A name without a
  // dot gets an empty column and so does not count as existing.
  const [table, column = ''] = name.split('.');
  return tables.some((one) => one.name === table && ['PrimaryKey', ...one.columns].includes(column));
};

// Both runs are needed, as isThere gives a form different fields with features on and off.
describe.each([
  ['on', true],
  ['off', false],
])('the forms as clients read them, with all features %s', (_, isOn) => {
  const forms = dialogs(0, () => isOn).map(({ XML }) => {
    const { maintables, subtables, groups, triggers } = parseDialogXml(String(XML));
    const sections = groups.group.flatMap(({ section }) => section);
    return {
      own: [maintables.table, ...subtables.table].map((table) => table['@attributes'].name),
      ids: [...groups.group, ...sections].map((part) => part['@attributes'].id),
      fields: sections.flatMap(({ fields }) => fields.field.map((field) => field['@attributes'])),
      triggers,
    };
  });
  const fields = forms.flatMap((form) => form.fields);

  it('name only lists and code groups that exist', () => {
    const known = [
      EMPTY_GUID,
      ...lists.map(({ id }) => id),
      ...(codes.Code ?? []).map((code) => code.Codegroupid),
    ];
    const named = fields.flatMap(({ filtergroupid, codegroupid }) => [filtergroupid, codegroupid]);
    expect(named.filter((id) => id && !known.includes(id))).toEqual([]);
  });

  it('have two sub-tables or more, no id twice, and show only columns of their own tables', () => {
    for (const { own, ids, fields } of forms) {
      // The main table is counted too, so more than 2 means at least two sub-tables.
      expect(own.length, own[0]).toBeGreaterThan(2);
      expect([...new Set(ids)]).toEqual(ids);
      // Names without a dot, such as OpenOrders, belong to lists and not to columns.
      const columns = fields.map(({ name }) => name).filter((name) => name.includes('.'));
      expect(columns.filter((name) => !hasColumn(name) || !own.includes(name.split('.')[0] ?? ''))).toEqual(
        [],
      );
    }
  });

  it('have rules that can be read and name only columns that exist', () => {
    for (const { name, userdefineddata } of fields.filter((field) => field.userdefineddata)) {
      const data = readUserDefinedData(userdefineddata);
      expect(data, name).toBeDefined();
      // Finds each Table.Column in the rules;
      // "Equipment.ProductID=ServiceAssignment.EquipmentProductID" yields two. Values of
      // CurrentUser are left out, since that is no table.
      const columns = JSON.stringify(data).match(/\b(?!CurrentUser\.)[A-Z]\w+\.[A-Z]\w+/g) ?? [];
      expect(
        columns.filter((column) => !hasColumn(column)),
        name,
      ).toEqual([]);
    }
  });

  it('have triggers that name only their own fields and sections', () => {
    for (const { triggers, ids, fields } of forms) {
      const known = [...ids, ...fields.map(({ name }) => name)];
      // Setters for groups and sections carry an id, those for columns a name.
      const targets = triggers.flatMap(({ setters }) => setters.map(({ id, name = '' }) => id ?? name));
      expect(targets.filter((target) => !known.includes(target))).toEqual([]);
      const tested = triggers.flatMap(({ conditions }) => conditions.map(({ column }) => column));
      expect(tested.filter((column) => !hasColumn(column))).toEqual([]);
    }
  });
});
