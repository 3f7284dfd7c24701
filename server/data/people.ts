/*
 * Defines the two technicians of the demo, their vans, the warehouses and the facility that they
 * belong to. The keys are constants declared ahead of the tables, because the tables use them at
 * once and other seed data imports them to point at the same records.
 */
import { facility, language, user, warehouse } from './keys';
import { rows, type Tables } from './rows';

export const languages = { english: language(1) };
/**
 * The number matches the EmployeeNumber '1007', which the checklist elements in reports.ts repeat
 * as text.
 */
export const mara = user(1007);
export const jonas = user(1008);
export const van1 = warehouse(1);
export const van2 = warehouse(2);
export const mainWarehouse = warehouse(3);
/**
 * Both technicians have this one as their RefWarehouseID, next to a van of their own.
 */
export const referenceWarehouse = warehouse(4);
export const mainFacility = facility(100);

/**
 * Shelves take their keys from `warehouse` too, at 100 plus the number of their warehouse: 101
 * lies in van 1. A user's WarehouseLocationID must be a shelf of the user's own WarehouseID, as
 * 101 is for Mara. Likewise `facility(1)` is the division and `facility(100)` the facility.
 */
export const people: Tables = {
  CRMUser: rows(
    'PrimaryKey LoginName FirstName Surname EmployeeNumber SalesPersonIdentifier UserAlias KVTUserID EMail LanguageID FacilityID WarehouseID WarehouseLocationID RefWarehouseID AddShortcuts',
    [
      mara,
      'mlind',
      'Mara',
      'Lind',
      '1007',
      'MLI',
      'MLIND',
      'MLIND',
      'mara.lind@example.com',
      languages.english,
      mainFacility,
      van1,
      warehouse(101),
      referenceWarehouse,
      1,
    ],
    [
      jonas,
      'jberg',
      'Jonas',
      'Berg',
      '1008',
      'JBE',
      'JBERG',
      'JBERG',
      'jonas.berg@example.com',
      languages.english,
      mainFacility,
      van2,
      warehouse(102),
      referenceWarehouse,
      0,
    ],
  ),
  Facility: rows('PrimaryKey GlobalFacilityID Name WarehouseID DivisionID', [
    mainFacility,
    'F100',
    'Service centre north',
    mainWarehouse,
    facility(1),
  ]),
  Division: rows('PrimaryKey Description CurrencyCODE', [facility(1), 'Service', 'EUR']),
  Warehouse: rows(
    'PrimaryKey WarehouseIdentifier Name Description FacilityID',
    [van1, 'VAN-01', 'Van of Mara Lind', 'Service van', mainFacility],
    [van2, 'VAN-02', 'Van of Jonas Berg', 'Service van', mainFacility],
    [mainWarehouse, 'MAIN-01', 'Main warehouse', 'Service centre north', mainFacility],
    [referenceWarehouse, 'REF-01', 'Parts counter', 'Pick up between two visits', mainFacility],
  ),
  WarehouseLocation: rows(
    'PrimaryKey WarehouseID WarehouseLocation Description',
    [warehouse(101), van1, 'SHELF', 'Left shelf'],
    [warehouse(102), van2, 'SHELF', 'Left shelf'],
    [warehouse(103), mainWarehouse, 'A-01', 'Row A'],
    [warehouse(104), referenceWarehouse, 'C-01', 'Counter'],
  ),
};
