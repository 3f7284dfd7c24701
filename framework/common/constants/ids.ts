/*
 * Names the fixed ids by which tables, code groups and dialog groups are recognized, and answers
 * questions about the other application's tables. `HUX_TABLES` is the source for these: the
 * prefixed ids, the lookup from id to name and the search for a share table are all derived from
 * it, so a new entry there reaches them without further work. The derived constants are built
 * while the module loads, so each must stand below what it reads. `isContactRelation` upper-cases
 * its argument itself, whereas `huxTableName` and `huxShareTableId` find nothing for an id in
 * lower case.
 */
import type { ValueOf } from './keySet';

/** Tables of the server's data model; the ids travel in lists, forms and requests. In upper case: compare after upper-casing. */
export const TableIDs = {
  Account: '1FFD666C-71FD-11D5-AC24-0006294308D9',
  AccountAddress: '566BF9D7-C55A-45F8-91A6-E55E9B9B1325',
  AgreementHeader: '5D96CF7F-265B-4DA9-8F0C-26EF4243ED52',
  AsBuiltRemoveInstall: 'BC41B1AD-7FC0-4B07-9C86-DCA521D340D7',
  AsBuiltStructureMeters: '5E6A0A2E-DD70-434D-81D7-7CFFB7DECC0C',
  Contact: '1FFD662C-71FD-11D5-AC24-0006294308D9',
  DistributionOrderLine: 'B37523A5-3B4A-4EE2-8463-513755AC0ECD',
  Equipment: '291E1DAB-504D-49B7-AF80-F24ABDF07FBA',
  EquipmentAccount: '9823BEB1-E6BA-4AD7-8DE4-5321AD915A36',
  EquipmentAttribute: '683447C1-0CC8-4F11-9D4E-ABBD1FCFB980',
  EquipmentLocation: 'AED09B82-4CA8-4FC2-BFB6-37DD5BAE2D26',
  EquipmentMeter: '1FF13534-2E82-4CE1-958D-003D9A0B2361',
  OperationService: '00D9F4AD-53A2-42B6-B3F5-F28807F0CBD4',
  Opportunity: '1FFD658C-71FD-11D5-AC24-0006294308D9',
  PackageLine: 'D330A549-4D14-4F1A-8CC3-46363C234038',
  Product: 'D1784030-35C9-48C4-A68D-C8F46A423CF9',
  ProductDescription: 'AF5D8BB0-9F2E-4EA4-B658-90E0F94855D0',
  ProductGroup: '699F071A-5FD8-4665-A9DF-DEC6BAECDE5B',
  ProductWarehouse: 'FDFB462F-D6FA-48DB-B82D-5644EF7D9967',
  PurchaseOrderLine: '0E46C215-B5FA-4B0C-9B18-BD763F20134C',
  ServiceAssignment: '3B03B510-61C0-44F3-90A5-7BB83C9C8A43',
  ServiceAssignmentElement: 'B1112F59-DFBB-4218-ABD8-2CED727877EC',
  ServiceAssignmentElementValue: '2D69D9D1-15B2-42D9-A9AF-36EEA91F305B',
  ServiceAssignmentReportedTime: 'FA78ACC3-589E-4E1A-AEA2-45E81B3AB4E7',
  ServiceAssignmentTime: '84CB7EE8-3051-4E42-BDAE-0BE9B7514083',
  ServiceLine: '38DEC69D-FD18-408C-844A-07A700217923',
  ServiceLineAddress: '422ACAB5-9248-4974-BF41-6C30F1F0742A',
  ServiceLineText: '3A7CFB36-6088-455F-8763-54B65ED08D6B',
  ServiceMiscCostLine: '4E357141-B5A0-4DC3-A25E-B450C34E1AC9',
  ServiceOrderHead: '26AD41EF-88C2-49D9-B7C9-90FAD57DCAFD',
  ServiceOrderHeadAddress: '0E0BC896-AFBE-49A6-ADBB-8CB8EF65ED78',
  ServiceRepairNotebook: 'DA0AEA0E-AA72-470B-9D63-D2A5D1764460',
  ServiceWarranty: 'D1773781-5438-45B5-87BD-A21C604AF42A',
  ServiceWarrantyType: '84D0C3F0-B2E7-4AE0-AEE4-5145F585675F',
  Warehouse: 'AA5BF365-1867-4DB7-9C80-F9BE67FD4C1E',
  WarehouseLocation: '70FAF36F-B78E-4A4F-AA39-4ABA6A42ED19',
} as const;
/**
 * Has the name of the object but is the union of its ids, because `as const` keeps every text as a
 * literal type. A plain string, such as an id out of a request, does not fit without a check or a
 * cast.
 */
export type TableIDs = ValueOf<typeof TableIDs>;

/** Stands for the list of a record that the transaction manager has opened. */
export const TRANSACTIONS_LIST = 'AA2A85C7-8AA4-BC26-BC26-E4C856B3C379';

/** Tables of the other application that shares the framework. */
const HUX_TABLES = {
  Account: TableIDs.Account,
  AccountBusinessArea: '0F4BF777-E103-4FE1-8A1A-B21554C6C4B3',
  AccountBusinessAreaResponsible: '2E012631-9A72-480D-908A-3E291DD257D5',
  Activity: 'CC31D7B9-0FF1-41F0-BED5-CE26AF1AC6DA',
  ActivityProduct: '4A66B263-AB84-44CC-B768-F221A91B4E9D',
  Campaign: '535F2002-B9F7-489E-8689-C846B6B81EC6',
  CampaignPart: '857CE06B-F9A2-4BE1-B55C-CA5DB3C7B88E',
  Competitor: 'D6442260-559D-4E79-82C8-9680E98C5884',
  Contact: TableIDs.Contact,
  ContactNotebook: '3CC89B41-F339-4684-8473-B8248AC03649',
  GeneralObject: '5F4E4581-5C00-43D2-968C-20053F91ED95',
  Issue: 'D2E06B36-B9EA-43D4-86F4-F14CC599FAC7',
  IssueResolution: '8D1EAC03-0BAB-4534-B2A5-7E606D09CF94',
  Opportunity: TableIDs.Opportunity,
  OpportunityProduct: 'ED20EB98-EA70-4F2D-A560-9BE3C444A62E',
  OpportunityProductCompetitor: '40BA6F09-BE38-4CBB-9339-45BAE4114D10',
  OpportunityProductCompetitorProp: 'C8FD442E-C563-49D2-931F-0231DEEF4351',
  Project: 'BBB458D3-9FD5-43EB-8286-ECEC43432C6B',
  QuoteHeader: 'F6BD8ECA-9F37-4CD6-83E9-4334742DE49B',
  RelAccountAddressGeneralObject: '3D0D125A-162D-45C6-A293-D03E9E6024CD',
  RelActivityContact: '59227301-507A-4F34-B2E2-5394DBDA118B',
  RelContactAccount: '0C67A2CB-603C-4616-B7A2-2873705BDD12',
  RelOpportunityContact: '2875A2D0-38CC-4E1E-898E-0B0D13F8BB73',
  RelOpportunityFocusArea: '9D411E83-FB7E-4A2F-A616-0ABB7E3B9A59',
  RelProjectContact: '2F2A4442-2F86-4CEC-A965-C425B110D30A',
  AccountShare: 'BDEF9F4B-0ECB-476F-9F61-D62F48F8F164',
  ActivityShare: 'E655F6AA-8E18-460E-92E8-3592E220532F',
  CampaignShare: 'B49FE4DD-0D26-41EF-B411-6BB4F69CEAF6',
  CompetitorShare: 'CDE055B6-C1E6-4246-8CA2-43377202AED9',
  ContactShare: 'B1B0B480-AC7A-4C5D-95ED-4A06CAF735C5',
  GeneralObjectShare: '5F17603F-600F-475E-9240-0DFACF737131',
  IssueShare: 'F1AB87BE-190A-4BE8-AA2A-4FACE3CFE64C',
  OpportunityShare: '5C6CF0C2-00AE-423F-89A7-A58CB216749A',
  ProjectShare: '37848B77-2AC9-44C3-B173-F9F7B59ECF10',
  QuoteHeaderShare: 'E345C182-EAD5-402A-A5C8-E40952A69AC0',
} as const;

/**
 * Taken from the constant, so the types below follow its entries without being edited.
 */
type HuxTables = typeof HUX_TABLES;
type HuxTableName = keyof HuxTables;
/**
 * Types and values have separate namespaces: in a type position this name means one of the ids, in
 * an expression it means the object below, whose keys carry the prefix.
 */
export type HuxTableIDs = HuxTables[HuxTableName];

/**
 * Turns each name into a prefixed key in upper case: `RelActivityContact` becomes
 * `KEY_MAINTABLE_RELACTIVITYCONTACT` with the same id. `Object.fromEntries` forgets which key has
 * which value, so the cast states it again. The compiler does not compare the two, so prefix and
 * upper-casing must be changed in both places together. Names that differ only in their capitals
 * would fall onto one key, and the later would win.
 */
export const HuxTableIDs = Object.fromEntries(
  Object.entries(HUX_TABLES).map(([name, id]) => [`KEY_MAINTABLE_${name.toUpperCase()}`, id]),
) as { readonly [Name in HuxTableName as `KEY_MAINTABLE_${Uppercase<Name>}`]: HuxTables[Name] };

/**
 * The way back from id to name. It relies on each id occurring once in `HUX_TABLES`; of two
 * entries with the same id only the later name could be found.
 */
const huxNames = new Map<string, string>(Object.entries(HUX_TABLES).map(([name, id]) => [id, name]));

/** "Account" for the id of that table; the id in upper case. */
export const huxTableName = (tableId: string): string | undefined => huxNames.get(tableId);

/**
 * Typed as a set of strings so that `has` takes any id. `RelContactAccount` is left out on purpose
 * of the rule: it ties a contact to an account, which is none of the three kinds asked for.
 */
const CONTACT_RELATIONS: ReadonlySet<string> = new Set([
  HuxTableIDs.KEY_MAINTABLE_RELACTIVITYCONTACT,
  HuxTableIDs.KEY_MAINTABLE_RELOPPORTUNITYCONTACT,
  HuxTableIDs.KEY_MAINTABLE_RELPROJECTCONTACT,
]);
/** Whether the table relates contacts to an activity, an opportunity or a project. */
export const isContactRelation = (tableId: string): boolean => CONTACT_RELATIONS.has(tableId.toUpperCase());

/** The table that says with whom records of that table are shared; not every table has one. */
export function huxShareTableId(tableId: string): string | undefined {
  // The wider type allows a lookup by a name that is put together at run time. It promises a
  // string for every key, so only the return type of the function tells callers that there may be
  // none.
  const shares: Readonly<Record<string, string>> = HUX_TABLES;
  // Relies on the naming in `HUX_TABLES`: the id of `Activity` gives "Activity", then the entry
  // `ActivityShare` and its id. `ActivityProduct` has no such partner and gives undefined. An
  // unknown id has no name, which makes the key "undefinedShare"; no entry is called that, so the
  // result is undefined too. Renaming a table without its share table would break the pair
  // unnoticed by the compiler.
  return shares[`${huxTableName(tableId)}Share`];
}

/** Tables of the other application that hold an own list of notes for each record. */
export const HuxNotebookTableIDs = {
  AccountNotebook: '32833106-536E-45DF-80B2-D002CC92D33D',
  ActivityNotebook: 'F08DB22F-D293-456A-B170-FAB23D90FBAC',
  CampaignNotebook: 'F3FAA8E8-79EA-4723-8AD5-CFBC1D74BD1C',
  CompetitorNotebook: '3CE1268C-9C80-42E3-BFEC-3FEE8ED2305D',
  ContactNotebook: HUX_TABLES.ContactNotebook,
  GeneralObjectNotebook: 'A93F32A9-A172-4102-8E4E-DC90253D9E30',
  IssueNotebook: '47AA2DBA-D9E2-4C8D-809F-001680289E32',
  OpportunityNotebook: '7F453A0E-F509-4B4F-95DE-6E91074206E2',
  ProjectNotebook: '30F47F35-D038-4CFB-8ADD-40E92C34BF1C',
  QuoteHeaderNotebook: '63783933-D5F0-4510-BF6A-F8AF81DF6383',
} as const;

/**
 * Written in upper case like the table ids, so an id in lower case equals neither of them until it
 * is upper-cased.
 */
export const CodeGroupIDs = {
  KEY_CODEGROUP_COUNTRYCODE: 'DB3B6424-6F8B-11D5-AC24-0006294308D9',
  KEY_CODEGROUP_CRMUSER: '58C0D341-131D-4DA7-9AD5-1D4E98DC6D62',
} as const;
/**
 * `EMPTY_GUID`, which stands for no code group, is not a member. A variable that may hold it needs
 * a wider type.
 */
export type CodeGroupIDs = ValueOf<typeof CodeGroupIDs>;

/** Compare with the upper-cased id of the group. */
export const DialogGroupIDs = {
  AS_BUILT_METER_READINGS: '0840A487-B005-4D92-9166-FFEBFBF332A9',
  METER_READINGS: 'DD1A6FF2-5F31-49C7-8F4A-17BC8ABA7495',
  AS_BUILT_REMOVE_COMPONENT: '3F251DC4-EB37-458F-8308-BC0831FC3BBE',
  AS_BUILT_INSTALL_COMPONENT: 'AD2BB39A-C998-4A3D-A0D4-398749A8E529',
  MISC_COSTS: 'E980E621-C2B5-422F-A19F-5854996C3184',
  INSPECTION_TASKS: 'BB960512-58F0-4E0E-B6A8-393E5BD087EA',
  DETAILS: '7AA9886C-B545-4B54-89D0-BB195CEF1563',
} as const;
/**
 * Covers only the groups named above; the id of another group is a plain string to the compiler.
 */
export type DialogGroupIDs = ValueOf<typeof DialogGroupIDs>;

/** The id that stands for none: no parent in the tree of lists, no code group. */
export const EMPTY_GUID = '00000000-0000-0000-0000-000000000000';
