/*
 * Supplies the demo's machines and the tables that hang on them: owners, locations, meters,
 * warranties and the parts of a crane. One list of tuples feeds the equipment, account and
 * location tables, so a machine added there turns up in all three. The remaining tables are
 * written out by hand and point at machines through shared keys. The same list also answers which
 * number, serial number and product an assignment copies for a named machine. Dates come from the
 * clock function passed in, so they move with the day on which the server starts.
 */
import { addressOf } from './customers';
import { account, asBuiltMeter, asBuiltPart, equipment, meter, meterKind, other, product } from './keys';
import { positions } from './plantSite';
import { type At, rows, type Tables } from './rows';

/**
 * Names for the machines that other code refers to; they are also the arguments that `labelsOf`
 * accepts. Each number must be the first column of a row in `list`, as 20 is for the hoist. Rows
 * 6, 7 and 8 have no name here and so can't be asked for by `labelsOf`.
 */
export const machines = {
  pump: equipment(1),
  crane: equipment(2),
  boiler: equipment(3),
  door: equipment(4),
  secondPump: equipment(5),
  hoist: equipment(20),
} as const;

/**
 * Where a machine stands in the tree of the plant site. The value is the position above the
 * machine's own leaf: P-7 hangs below `positions.ofPump`. Machines without an entry get null as
 * their ModelSitePositionID, so moving a pump means changing both this map and the tree.
 */
const places = new Map([
  [machines.pump, positions.ofPump],
  [machines.secondPump, positions.ofSecondPump],
]);

/**
 * The first column must be unique, as three keys are derived from it: row 20 becomes
 * `equipment(20)`, `other(520)` and `other(620)`. Numbers below 100 keep the last two ranges
 * apart. Product key and product number are both written out and must agree with the items in
 * products.ts, as 71 does with PUMP-70. The status is a key of EquipmentStatus below, so 80 reads
 * as 'Out of order'.
 */
const list = [
  // key, product, its number, serial number, asset tag, maker's number, model, status, customer
  [1, 71, 'PUMP-70', 'P-7', 'TAG-0007', 'M-70-1188', 'Process pump of filling line 2', 20, 1],
  [2, 72, 'CRANE-20', 'CR-2001', 'TAG-0020', 'M-20-0042', 'Bridge crane of hall 3', 20, 2],
  [3, 73, 'BOILER-2', 'B-2', 'TAG-0002', 'M-02-0311', 'Steam boiler in the basement', 10, 2],
  [4, 74, 'DOOR-4', 'D-4', null, null, 'Main entrance', 20, 3],
  [5, 71, 'PUMP-70', 'P-8', 'TAG-0008', 'M-70-1189', 'Process pump of filling line 3', 20, 1],
  [6, 74, 'DOOR-4', 'D-9', 'TAG-0109', 'M-04-0790', 'Entrance of the emergency ward', 20, 4],
  [7, 73, 'BOILER-2', 'B-5', 'TAG-0105', 'M-02-0415', 'Steam boiler of the bakery', 30, 5],
  [8, 71, 'PUMP-70', 'P-12', 'TAG-0112', 'M-70-1302', 'Pump of the swimming pool', 80, 6],
  [20, 75, 'HOIST-5', 'HO-0501', 'TAG-0501', 'M-05-0501', 'Hoist unit for 20 t', 20, 2],
] as const;

/** What the assignments of a machine copy from it. */
export function labelsOf(machine: keyof typeof machines) {
  // Rows hold bare numbers, so each is turned into a key before it is compared. If no row matched,
  // the empty list would leave number and serial number undefined and the product key 0; every
  // name in `machines` has its row, so this does not happen now.
  const [, productKey = 0, EquipmentNumber, EquipmentSerialNumber] =
    list.find(([n]) => equipment(n) === machines[machine]) ?? [];
  // For `secondPump` this gives PUMP-70, P-8 and `product(71)`, with the number and serial number
  // repeated in the two fields about the failure.
  return {
    EquipmentNumber,
    EquipmentSerialNumber,
    EquipmentProductID: product(productKey),
    // A service report is about the whole machine until the technician names a part of it.
    ItemCausingFailureProductNo: EquipmentNumber,
    ItemCausingFailureSerialNumber: EquipmentSerialNumber,
  };
}

/**
 * `rows` throws when a list doesn't match its columns, but EquipmentLocation and AsBuiltStructure
 * are plain objects without that check. `rows` also turns primary keys into text: status 20 has
 * the key '20', while Equipment.Status stays a number. The crane's hoist reading, 1240 hours at
 * day -60, stands in both EquipmentMeter and AsBuiltStructureMeters and has to change in both. The
 * pump's warranties ended 770 and 15 days before the start; the door's runs 530 days more. In Path
 * a falsy serial drops out with its arrow; the hoist gives 'CR-2001 -> HO-0501'.
 */
export const machineRecords = (at: At): Tables => ({
  Equipment: rows(
    'PrimaryKey ProductID ProductNo SerialNumber AssetTag ManufacturerSerialNumber ModelDescription Status City OriginIdentity ModelSitePositionID',
    ...list.map(([n, productKey, productNo, serial, tag, makers, model, status, customer]) => [
      equipment(n),
      product(productKey),
      productNo,
      serial,
      tag,
      makers,
      model,
      status,
      addressOf(customer).City,
      n,
      places.get(equipment(n)) ?? null,
    ]),
  ),
  EquipmentAccount: rows(
    'PrimaryKey EquipmentID AccountID',
    ...list.map(([n, , , , , , , , customer]) => [other(500 + n), equipment(n), account(customer)]),
  ),
  EquipmentLocation: list.map(([n, , , , , , , , customer]) => ({
    PrimaryKey: other(600 + n),
    EquipmentID: equipment(n),
    ...addressOf(customer),
  })),
  Attribute: rows(
    'PrimaryKey Description AttributeType',
    [other(701), 'Flow (m³/h)', 2],
    [other(702), 'Colour', 1],
    [other(703), 'Last overhaul', 3],
  ),
  EquipmentAttribute: rows(
    'PrimaryKey EquipmentID AttributeID AttributeValue AttributeValueAlpha',
    [other(711), machines.pump, other(701), 70, null],
    [other(712), machines.pump, other(702), null, 'Blue'],
  ),
  ServiceWarrantyType: rows(
    'PrimaryKey Description',
    [other(891), 'Maker’s warranty'],
    [other(892), 'Warranty on repairs'],
  ),
  ServiceWarranty: rows(
    'PrimaryKey EquipmentID ServiceWarrantyTypeID Description ValidFromDATE ValidToDATE',
    [other(895), machines.pump, other(891), 'Pump and motor', at(-1500, '12:00'), at(-770, '12:00')],
    [other(896), machines.pump, other(892), 'Shaft seal', at(-380, '12:00'), at(-15, '12:00')],
    [other(897), machines.door, other(891), 'Drive and rails', at(-200, '12:00'), at(530, '12:00')],
  ),
  MeterIdentifierExtended: rows(
    'PrimaryKey MeterIdentifier MeterUsage NumberOfDecimals TimeUnit',
    [meterKind(1), 'Operating hours', 0, 0, 1],
    [meterKind(2), 'Pressure', 1, 1, 9],
  ),
  ProductMeter: rows(
    'PrimaryKey ProductID MeterIdentifierExtendedID MeterIdentifier Mandatory OperationalUnit',
    [other(721), product(71), meterKind(1), 'Operating hours', 1, 1],
    [other(722), product(71), meterKind(2), 'Pressure', 0, 0],
    [other(723), product(72), meterKind(1), 'Operating hours', 1, 1],
    [other(724), product(75), meterKind(1), 'Operating hours', 1, 1],
  ),
  EquipmentMeter: rows(
    'PrimaryKey EquipmentID MeterIdentifier MeterIdentifierExtendedID Position LastMeterReadingValue LastMeterReadingDATE MeterValueSinceNew MeterSinceNewLogDATE',
    [
      meter(1),
      machines.pump,
      'Operating hours',
      meterKind(1),
      '',
      5210,
      at(-30, '10:00'),
      5210,
      at(-30, '10:00'),
    ],
    [meter(2), machines.pump, 'Pressure', meterKind(2), '', 2.4, at(-30, '10:00'), null, null],
    [
      meter(3),
      machines.crane,
      'Operating hours',
      meterKind(1),
      '',
      1240,
      at(-60, '09:00'),
      1240,
      at(-60, '09:00'),
    ],
  ),
  EquipmentMeterDescription: rows(
    'PrimaryKey EquipmentMeterID Description',
    [other(731), meter(1), 'Hours that it has run'],
    [other(732), meter(2), 'Pressure at the outlet, in bar'],
    [other(733), meter(3), 'Hours that it has run'],
  ),
  EquipmentStatus: rows(
    'PrimaryKey Name',
    [10, 'Being set up'],
    [20, 'Ready for use'],
    [30, 'Usable with limits'],
    [40, 'Built in as a reserve'],
    [50, 'Spare in the store'],
    [80, 'Out of order'],
  ),
  AsBuiltStructureMeters: rows(
    'PrimaryKey MainEquipmentID Position ComponentProductNo ComponentSerialNumber MeterIdentifier MeterIdentifierExtendedID Description MeterValueSinceNew LastMeterReadingValue LastMeterReadingDATE MeterUsage NumberOfDecimals',
    [
      asBuiltMeter(1),
      machines.crane,
      '010',
      'HOIST-5',
      'HO-0501',
      'Operating hours',
      meterKind(1),
      'Hours that it has run',
      1240,
      1240,
      at(-60, '09:00'),
      0,
      0,
    ],
    // That of the piece in stock.
    [
      asBuiltMeter(2),
      null,
      '010',
      'HOIST-5',
      'HO-0777',
      'Operating hours',
      meterKind(1),
      'Hours that it has run',
      0,
      0,
      at(-60, '09:00'),
      0,
      0,
    ],
  ),
  AsBuiltStructure: [
    // One part to remove, an empty position to fill, and one whose removal is under way. No job waits for the end of that.
    { n: 1, name: 'Hoist unit', productNo: 'HOIST-5', serial: 'HO-0501', position: '010', label: 'Hoist' },
    { n: 2, name: 'Trolley', productNo: 'TROLLEY-5', serial: '', position: '020', label: 'Trolley' },
    {
      n: 3,
      name: 'Radio control, which a colleague is removing',
      productNo: 'CONTROL-5',
      serial: 'RC-0033',
      position: '030',
      label: 'Control',
      underWay: { Enabled: false, TransactionCode: 2 },
    },
  ].map(({ n, name, productNo, serial, position, label, underWay }) => ({
    PrimaryKey: asBuiltPart(n),
    MainEquipmentID: machines.crane,
    Level: 1,
    EquipmentID: machines.crane,
    ComponentEquipmentID: n === 1 ? machines.hoist : null,
    ProductNo: 'CRANE-20',
    SerialNumber: 'CR-2001',
    ProductName: 'Bridge crane 20 t',
    ComponentProductNo: productNo,
    ComponentSerialNumber: serial,
    ComponentProductName: name,
    Position: position,
    PositionDescription: label,
    Path: ['CR-2001', serial].filter(Boolean).join(' -> '),
    MeterReportingLevel: 1,
    ...underWay,
  })),
});
