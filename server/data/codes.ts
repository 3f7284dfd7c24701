import { CodeGroupIDs } from 'tavrin-common/common/constants/ids';
import { asBuiltType, code } from './keys';
import { rows, type Tables } from './rows';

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
  priceOrigin: code(11),
  currency: code(12),
  orderType: code(13),
  priority: code(14),
  referenceCategory: code(15),
  asBuiltType: code(16),
} as const;

export const electricalSafety = code(1001);
export const wrongTime = code(302);
export const units = { piece: code(201), litre: code(202), hour: code(203), volt: code(204), bar: code(205) };

/**
 * What a field stores (the key, a number where the set is fixed), the short code and the text that people read. All
 * groups share one table, so no two of them can use the same number.
 */
type Entry = readonly [key: string | number, short: string, description: string, inactive?: 1];

const groups: readonly [group: keyof typeof codeGroups, name: string, ...entries: Entry[]][] = [
  [
    'transactionReason',
    'TransactionReasonCODE',
    [code(101), 'R1', 'Part missing'],
    [code(102), 'R2', 'Customer not on site'],
    [code(103), 'R3', 'Other skill needed'],
    [code(104), 'R9', 'Strike', 1],
  ],
  [
    'unit',
    'UnitCODE',
    [units.piece, 'PCS', 'pieces'],
    [units.litre, 'L', 'litres'],
    [units.hour, 'H', 'hours'],
    [units.volt, 'V', 'volts'],
    [units.bar, 'BAR', 'bar'],
  ],
  [
    'rejectionReason',
    'RejectionReasonCODE',
    [code(301), 'T1', 'Wrong work order'],
    [wrongTime, 'T2', 'Wrong time'],
  ],
  ['country', 'CountryCODE', ['US', 'US', 'United States'], ['DE', 'DE', 'Germany'], ['SE', 'SE', 'Sweden']],
  [
    'symptom',
    'ServiceErrorSymptomCODE',
    [code(401), 'LEAK', 'Leak'],
    [code(402), 'NOISE', 'Unusual noise'],
    [code(403), 'STOP', 'Does not start'],
    [code(404), 'NONE', 'No fault, maintenance'],
  ],
  [
    'cause',
    'ServiceErrorCauseCODE',
    [code(411), 'WEAR', 'Wear'],
    [code(412), 'DIRT', 'Dirt'],
    [code(413), 'USE', 'Wrong use'],
  ],
  [
    'action',
    'ServiceActionCODE',
    [code(421), 'CHANGED', 'Part changed'],
    [code(422), 'CLEANED', 'Cleaned'],
    [code(423), 'ADJUSTED', 'Adjusted'],
    [code(424), 'SERVICED', 'Serviced'],
  ],
  [
    'labourCharge',
    'LabourChargeCODE',
    [code(431), 'STD', 'Standard rate'],
    [code(432), 'NIGHT', 'Night rate'],
  ],
  [
    'costingType',
    'LaborCostingTypeCODE',
    [code(441), 'NORMAL', 'Normal hours'],
    [code(442), 'OVER', 'Overtime'],
  ],
  [
    'timeType',
    'TimeReportLineType',
    [31, '31', 'Labor, hours'],
    [32, '32', 'Labor, start and stop'],
    [41, '41', 'Travel, hours'],
    [42, '42', 'Travel, start and stop'],
  ],
  ['injuryFree', 'InjuryFreeFlag', [0, '0', 'Not answered'], [1, '1', 'Yes'], [2, '2', 'No']],
  [
    'costStatus',
    'MiscCostStatus',
    [10, '10', 'Entered'],
    [15, '15', 'Reversed'],
    [20, '20', 'Handed in'],
    [30, '30', 'Approved'],
    [90, '90', 'Invoiced'],
    [94, '94', 'Deleted'],
  ],
  [
    'skill',
    'InspectionSkillCODE',
    [electricalSafety, 'ELSAFE', 'Electrical safety'],
    [code(1002), 'MECH', 'Mechanics'],
  ],
  [
    'priceOrigin',
    'PriceOriginCODE',
    [code(501), 'LIST', 'Price list'],
    [code(502), 'HAND', 'Entered by hand'],
  ],
  ['currency', 'CurrencyCODE', ['EUR', 'EUR', 'Euro'], ['USD', 'USD', 'US dollar']],
  [
    'orderType',
    'ServiceOrderTypeCODE',
    [code(511), 'SRV', 'Service'],
    [code(512), 'REP', 'Repair'],
    [code(513), 'INST', 'Installation'],
  ],
  [
    'priority',
    'PriorityCODE',
    [code(521), '1', 'Emergency'],
    [code(522), '5', 'Normal'],
    [code(523), '9', 'At the next visit'],
  ],
  [
    'referenceCategory',
    'ReferenceOrderCategory',
    [3, '3', 'Customer order'],
    [6, '6', 'Work order'],
    [7, '7', 'Service order'],
  ],
  [
    'asBuiltType',
    'AsBuiltUpdTransType',
    [asBuiltType(1), 'REMV', 'Worn part removed'],
    [asBuiltType(2), 'INST', 'New part installed'],
  ],
];

export const codes: Tables = {
  Code: groups.flatMap(([group, name, ...entries]) => {
    const id = codeGroups[group];
    // Combo boxes leave out the entry that sorts first by its text: this one is there for them.
    const blank: Entry = [id, '', ''];
    return rows(
      'PrimaryKey Codegroupid Codegroupname GlobalCodeId Description Inactive',
      ...[blank, ...entries].map(([key, short, description, inactive = 0]) => [
        key,
        id,
        name,
        short,
        description,
        inactive,
      ]),
    );
  }),
};
