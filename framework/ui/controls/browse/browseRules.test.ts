/*
 * Checks the pure rules behind a browse field with small tables of cases: the filter built from a
 * definition and the open record, the text of an entry, the values that a chosen row gives to
 * linked columns, and the choice of one variant for each service. The cases share the fixtures
 * above them and do not change them, so each can run alone.
 */
import { expect, test } from 'vitest';
import type { EntityMap } from '../../../common/records/uploads';
import { generateDescription } from './item';
import { linkedValues } from './linkedValues';
import { recordFilter } from './recordFilter';
import { eachServiceOnce } from './serviceVariants';

/**
 * Zero and Blank are a pair: 0 has to count as a value, while the text NULL has to count as blank.
 */
const record: EntityMap = {
  E: { Name: "O'Neil", Zero: 0, Blank: 'NULL' },
  ServiceLine: { LineType: 10, WarehouseID: '', Remark: '' },
};
const joined = { Join: [['A', 'B']] };
const leaf = (Ftr: string, Val: string) => ({ Ftr, Val });
/**
 * Cuts the columns to the number of values, so two values give a= and b=. Op needs one operator
 * fewer than there are values.
 */
const multi = (Op: string[], ...Val: string[]) => ({ Op, Val, Ftr: ['a=', 'b=', 'c='].slice(0, Val.length) });

// Expected texts show the SQL, a bar, then the bound values joined by commas. With AND, OR over a
// blank, y and z, the blank takes the AND along and OR is left between b and c. The warehouse case
// differs: its blank first value stays as IS NULL, while the blank remark is dropped.
test.each([
  ['a value is bound', { Ftr: 'a=E.Name' }, "a IN (?) | O'Neil"],
  ['0 is a value, as text and as number', { Ftr: 'a=E.Zero' }, 'a IN (?,?) | 0,0'],
  ['a blank value is no filter', { Ftr: 'a=E.Blank' }, undefined],
  ['a list without operators is its first entry', { Ftr: ['a=E.Name', 'b=E.Zero'] }, "a IN (?) | O'Neil"],
  ['an unknown entity is a constant', { Ftr: 'a=Tools' }, 'a IN (?) | Tools'],
  ['but not with joins', { Ftr: 'a=Tools', ...joined }, undefined],
  [
    'conditions nest from the left',
    multi(['OR', 'AND'], 'x', 'y', 'z'),
    '((a IN (?) OR b IN (?)) AND c IN (?)) | x,y,z',
  ],
  ['OR asks for null', multi(['OR'], 'x', 'E.Blank'), '(a IN (?) OR b IS NULL) | x'],
  [
    'AND drops a blank with its operator',
    multi(['AND', 'OR'], 'E.Blank', 'y', 'z'),
    '(b IN (?) OR c IN (?)) | y,z',
  ],
  ['also the last one', multi(['AND', 'OR'], 'x', 'y', 'E.Blank'), '(a IN (?) AND b IN (?)) | x,y'],
  [
    'a material line without a warehouse',
    multi(['AND', 'OR'], 'ServiceLine.WarehouseID', 'ServiceLine.Remark', ''),
    'a IS NULL AND c IN (?) | ',
  ],
  [
    "the definition's own SQL, and a bound",
    { Op: ['AND', 'AND'], Ftr: ['a', 'b', 'c>='], Val: ['IS NOT NULL', 'IN (1.5, 2)', 'E.Zero'] },
    '((a IS NOT NULL AND b IN (1.5, 2)) AND c>= ?) | 0',
  ],
  [
    'a tree without its blank leaves',
    {
      ...joined,
      BTreeFilter: { Op: 'or', Left: leaf('a<>', 'x'), Right: { Op: 'and', Left: leaf('b=', 'E.Blank') } },
    },
    '(a NOT IN (?)) | x',
  ],
  [
    'a tree with a strange operator',
    { ...joined, BTreeFilter: { Op: 'xor', Left: leaf('a=', 'x') } },
    undefined,
  ],
  ['a tree without joins and Ftr', { BTreeFilter: leaf('a=', 'x') }, undefined],
])('filter: %s', (_, data, expected) => {
  // The && lets a missing filter through as undefined, so "no filter" is told apart from an empty
  // one.
  const filter = recordFilter(data, record);
  expect(filter && `${filter.filters} | ${filter.values}`).toBe(expected);
});

test.each([
  [{ 'T.No': 7, 'T.Name': 'Seal' }, '7 - Seal'],
  [{ 'T.No': null, 'T.Name': 'Seal' }, 'Seal'],
  [{ 'T.No': 7, 'T.Name': '' }, ''],
])('the description of %o is "%s"', (item, description) => {
  // T.EndDATE is required too but has no value in these items, and still only the blank T.Name
  // empties the description. Neither the key k nor the date column shows up in the text.
  const data = { Col: ['T.PrimaryKey', 'T.No', 'T.Name', 'T.EndDATE'], RequiredCol: ['T.Name', 'T.EndDATE'] };
  expect(generateDescription({ 'T.PrimaryKey': 'k', ...item }, data, ' - ')).toBe(description);
});

const line = { L: { Price: 5, Name: 'Old', Kind: 'x' } };
/**
 * Four forms of a link: from column to column, one name for both sides, a constant for a source
 * that is no column, and a target whose entity the record lacks, which gives no update.
 */
const SetVal = ['P.Price=L.Price', 'L.Name', 'part=L.Kind', 'P.Price=Absent.Price'];
const row = { 'P.Price': 9, 'L.Name': null };
const keepsPrice = { UseEntityValOnLoad: 'L.Price' };
// Without a row, Price becomes 0 and Name null, while OmitClr spares Kind. In a correction the
// record's price 5 wins over the row's 9 as long as Price is unchanged; a change to the text 5
// gives no price update, and a change to 6 lets the row's 9 in.
test.each([
  ['a row', {}, row, undefined, { Price: 9, Name: null, Kind: 'part' }],
  ['null that is ignored', { IgnoreNullOnSetVal: 'L.Name' }, row, undefined, { Price: 9, Kind: 'part' }],
  ['no row', { OmitClr: ['L.Kind'] }, null, undefined, { Price: 0, Name: null }],
  ['a correction', keepsPrice, row, {}, { Price: 5, Name: null, Kind: 'part' }],
  ['a correction with the same price', keepsPrice, row, { 'L.Price': '5' }, { Name: null, Kind: 'part' }],
  [
    'a correction with another price',
    keepsPrice,
    row,
    { 'L.Price': 6 },
    { Price: 9, Name: null, Kind: 'part' },
  ],
])('linked values of %s', (_, data, item, changes, expected) => {
  // An empty changes object still makes a correction; only undefined leaves the last argument out.
  const updates = linkedValues({ SetVal, ...data }, item, line, changes && { loaded: line, changes });
  expect(Object.fromEntries(updates.map(({ ColumnName, Value }) => [ColumnName.slice(2), Value]))).toEqual(
    expected,
  );
});

// Without a product, only variants that name none qualify, and the facilities are tried in their
// order: far has no such variant, so main is taken. With pump, the variant for that product beats
// the one of the own facility, and seal is offered although its product is crane.
test.each([
  [null, ['own', 'main'], ['oil own']],
  [null, ['far', 'main'], ['oil main']],
  [null, ['far', ''], []],
  ['pump', ['OWN'], ['oil pump far', 'seal crane far']],
])(
  'with the product %s and the facilities %o, each service is offered once',
  (productId, facilityIds, offered) => {
    // Two spaces in a name make split return an empty product between them, which stands for a
    // variant without a product.
    const entries = ['oil  main', 'oil  own', 'oil pump far', 'seal crane far'].map((name) => {
      const [service, product, facility] = name.split(' ');
      const item = {
        'Service.Service': service,
        'Service.ProductID': product,
        'ServiceFacility.FacilityID': facility,
      };
      return { value: name, description: name.replace('  ', ' '), item };
    });
    expect(
      eachServiceOnce(entries, { productId, facilityIds }).map(({ description }) => description),
    ).toEqual(offered);
  },
);
