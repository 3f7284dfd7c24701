import { EMPTY_GUID } from 'tavrin-common/common/constants/ids';
import { expect, it } from 'vitest';
import { codes } from '../codes';
import { lists } from '../lists';
import { tables } from '../tables';
import { dialogs, forms } from '.';

it('every form can be read and names only tables, lists and code groups that exist', () => {
  const known = new Set([
    EMPTY_GUID,
    ...lists.map(({ id }) => id),
    ...(codes.Code ?? []).map((code) => code.Codegroupid),
  ]);
  for (const { Name, XML } of dialogs(0)) {
    const xml = new DOMParser().parseFromString(String(XML), 'application/xml');
    expect([Name, xml.querySelector('parsererror')]).toEqual([Name, null]);
    expect(xml.querySelectorAll('subtables > table').length).toBeGreaterThan(1);
    for (const field of xml.querySelectorAll('field')) {
      const { filtergroupid, codegroupid } = Object.fromEntries(
        Array.from(field.attributes, (a) => [a.name, a.value]),
      );
      for (const id of [filtergroupid, codegroupid])
        if (id)
          expect([field.getAttribute('name'), known.has(id)]).toEqual([field.getAttribute('name'), true]);
    }
  }
});

it('shows only columns of its own tables', () => {
  for (const { mainTable, subTables, groups } of forms)
    for (const { name } of groups.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields))) {
      const [table = '', column = ''] = name.split('.');
      const own = [mainTable, ...subTables].some((one) => one === table);
      const { columns = [] } = tables.find((one) => own && one.name === table) ?? {};
      if (column && !columns.includes(column)) expect.fail(`${mainTable}: no table of this form has ${name}`);
    }
});
