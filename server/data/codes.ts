/*
 * Fills the Code table, from which the texts for stored codes are read. codeGroups gives each
 * group its key, groups lists the entries, and codes flattens them into rows with one blank row
 * per group. Keys that other modules need are exported as constants and used in the list as well,
 * so a record and its text can't drift apart.
 */
import { CodeGroupIDs } from 'tavrin-common/common/constants/ids';
import { asBuiltType, code } from './keys';
import { rows, type Tables } from './rows';

/**
 * The code(n) numbers of groups and entries come from one range, and a group's key is also the key
 * of its blank row. A new group therefore needs a number that no entry uses. The group person has
 * a key but no entries below, so no rows are made for it.
 */
export const codeGroups = {
  transactionReason: '22E57256-7599-4AF5-BD2C-1AC1B46EC044',
  unit: 'DB3B6684-6F8B-11D5-AC24-0006294308D9',
  rejectionReason: '4CF8F790-1313-438C-BA6D-AACBB1B66FD3',
  country: CodeGroupIDs.KEY_CODEGROUP_COUNTRYCODE,
  person: CodeGroupIDs.KEY_CODEGROUP_CRMUSER,
  symptom: code(1),
  cause: code(2),
  action: code(3),
  labourCharge: code(4),
  costingType: code(5),
  timeType: code(6),
  injuryFree: code(8),
  costStatus: code(9),
  skill: code(10),
  currency: code(12),
  orderType: code(13),
  priority: code(14),
  referenceCategory: code(15),
  asBuiltType: code(16),
} as const;

export const electricalSafety = code(1001);
export const standardRate = code(431);
export const normalHours = code(441);
export const wrongTime = code(302);
/**
 * Quantities refer to a unit by these keys; the short text behind each is in the unit group below.
 */
export const units = { piece: code(201), litre: code(202), hour: code(203), volt: code(204), bar: code(205) };

/**
 * What a field stores (the key, a number where the set is fixed) and the text that people read: a code beside it would say
 * nothing more. All groups share one table, so no two of them can use the same number.
 */
type Entry = readonly [key: string | number, text: string, inactive?: 1];

/**
 * Each line names the group, then the text for Codegroupname, then its entries. Plain numbers such
 * as 31 or 10 are stored as keys just like the others, so they have to be unique across the groups
 * too: the cost status already takes 10, 15, 20, 30, 90 and 94, and the injury answers take 0 to
 * 2. A closing 1, as on 'Strike', marks an entry as inactive.
 */
const groups: readonly [group: keyof typeof codeGroups, name: string, ...entries: Entry[]][] = [
  [
    'transactionReason',
    'TransactionReasonCODE',
    [code(101), 'Part missing'],
    [code(102), 'Customer not on site'],
    [code(103), 'Other skill needed'],
    [code(104), 'Strike', 1],
  ],
  [
    'unit',
    'UnitCODE',
    [units.piece, 'pcs'],
    [units.litre, 'L'],
    [units.hour, 'h'],
    [units.volt, 'V'],
    [units.bar, 'bar'],
  ],
  ['rejectionReason', 'RejectionReasonCODE', [code(301), 'Wrong work order'], [wrongTime, 'Wrong time']],
  ['country', 'CountryCODE', ['US', 'United States'], ['DE', 'Germany'], ['SE', 'Sweden']],
  [
    'symptom',
    'ServiceErrorSymptomCODE',
    [code(401), 'Leak'],
    [code(402), 'Unusual noise'],
    [code(403), 'Does not start'],
    [code(404), 'No fault, maintenance'],
  ],
  ['cause', 'ServiceErrorCauseCODE', [code(411), 'Wear'], [code(412), 'Dirt'], [code(413), 'Wrong use']],
  [
    'action',
    'ServiceActionCODE',
    [code(421), 'Part changed'],
    [code(422), 'Cleaned'],
    [code(423), 'Adjusted'],
    [code(424), 'Serviced'],
  ],
  ['labourCharge', 'LabourChargeCODE', [standardRate, 'Standard rate'], [code(432), 'Night rate']],
  ['costingType', 'LaborCostingTypeCODE', [normalHours, 'Normal hours'], [code(442), 'Overtime']],
  [
    'timeType',
    'TimeReportLineType',
    [31, 'Labor, hours'],
    [32, 'Labor, start and finish'],
    [41, 'Travel, hours'],
    [42, 'Travel, start and finish'],
  ],
  ['injuryFree', 'InjuryFreeFlag', [0, 'No answer (optional)'], [1, 'Yes'], [2, 'No, there was an injury']],
  [
    'costStatus',
    'MiscCostStatus',
    [10, 'Still to be handed in for approval'],
    [15, 'Reversed'],
    [20, 'Handed in'],
    [30, 'Approved'],
    [90, 'Invoiced'],
    [94, 'Deleted'],
  ],
  ['skill', 'InspectionSkillCODE', [electricalSafety, 'Electrical safety'], [code(1002), 'Mechanics']],
  ['currency', 'CurrencyCODE', ['EUR', 'Euro'], ['USD', 'US dollar']],
  [
    'orderType',
    'ServiceOrderTypeCODE',
    [code(511), 'Service'],
    [code(512), 'Repair'],
    [code(513), 'Installation'],
  ],
  [
    'priority',
    'PriorityCODE',
    [code(521), 'Emergency'],
    [code(522), 'Normal'],
    [code(523), 'At the next visit'],
  ],
  [
    'referenceCategory',
    'ReferenceOrderCategory',
    [3, 'Customer order'],
    [6, 'Work order'],
    [7, 'Service order'],
  ],
  [
    'asBuiltType',
    'AsBuiltUpdTransType',
    [asBuiltType(1), 'Worn part removed'],
    [asBuiltType(2), 'New part installed'],
  ],
];

export const codes: Tables = {
  Code: groups.flatMap(([group, name, ...entries]) => {
    // Serves twice: as the Codegroupid of every row in the group and as the PrimaryKey of the
    // blank one.
    const id = codeGroups[group];
    // Combo boxes leave out the entry that sorts first by its text: this one is there for them.
    const blank: Entry = [id, ''];
    // A unit stands behind its number, where the short code is asked for.
    const textColumn = group === 'unit' ? 'GlobalCodeId' : 'Description';
    // The column names and the values are matched by position, so both lists must keep the same
    // order. Litre becomes units.litre, the group's key, 'UnitCODE', 'L' and 0, with 'L' under
    // GlobalCodeId; an entry of another group has its text under Description. Entries without a
    // third value get 0 for Inactive.
    return rows(
      `PrimaryKey Codegroupid Codegroupname ${textColumn} Inactive`,
      ...[blank, ...entries].map(([key, text, inactive = 0]) => [key, id, name, text, inactive]),
    );
  }),
};
