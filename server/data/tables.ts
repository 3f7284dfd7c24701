import { TableIDs } from 'tavrin-common/common/constants/ids';
import type { Fields, TableDefinition } from '../store/Table';

/** Tables that clients know by name only: their ids are these servers' own. */
const ownIds = {
  AddressSource: '7AB1E000-0000-4000-8000-000000000090',
  AsBuiltStructure: '7AB1E000-0000-4000-8000-000000000030',
  Attribute: '7AB1E000-0000-4000-8000-000000000031',
  Branding: '7AB1E000-0000-4000-8000-000000000063',
  CRMUser: '7AB1E000-0000-4000-8000-000000000032',
  Code: '7AB1E000-0000-4000-8000-000000000033',
  DBdescriptionTable: '7AB1E000-0000-4000-8000-000000000034',
  Dialog: '7AB1E000-0000-4000-8000-000000000035',
  DeallocatedWork: '7AB1E000-0000-4000-8000-000000000060',
  DistributionOrderHead: '7AB1E000-0000-4000-8000-000000000065',
  Division: '7AB1E000-0000-4000-8000-000000000036',
  Document: '7AB1E000-0000-4000-8000-000000000037',
  EquipmentMeterDescription: '7AB1E000-0000-4000-8000-000000000038',
  EquipmentStatus: '7AB1E000-0000-4000-8000-000000000091',
  Facility: '7AB1E000-0000-4000-8000-000000000039',
  FileGeneric: '7AB1E000-0000-4000-8000-000000000040',
  MeterReading: '7AB1E000-0000-4000-8000-000000000062',
  MeterIdentifierExtended: '7AB1E000-0000-4000-8000-000000000041',
  ModelSite: '7AB1E000-0000-4000-8000-000000000042',
  ModelSitePosition: '7AB1E000-0000-4000-8000-000000000043',
  Note: '7AB1E000-0000-4000-8000-000000000044',
  ORREXRequestTable: '7AB1E000-0000-4000-8000-000000000059',
  PrintJob: '7AB1E000-0000-4000-8000-000000000064',
  ProductMeter: '7AB1E000-0000-4000-8000-000000000045',
  ProductStructureMaterial: '7AB1E000-0000-4000-8000-000000000046',
  ProductStructureOperation: '7AB1E000-0000-4000-8000-000000000047',
  PurchaseOrderHead: '7AB1E000-0000-4000-8000-000000000066',
  SafetyCheckLog: '7AB1E000-0000-4000-8000-000000000061',
  Service: '7AB1E000-0000-4000-8000-000000000048',
  ServiceAssignmentDocument: '7AB1E000-0000-4000-8000-000000000049',
  ServiceCenterOpElement: '7AB1E000-0000-4000-8000-000000000050',
  ServiceCheckList: '7AB1E000-0000-4000-8000-000000000051',
  ServiceCheckListResult: '7AB1E000-0000-4000-8000-000000000052',
  ServiceCheckListResultValue: '7AB1E000-0000-4000-8000-000000000053',
  ServiceCheckListTask: '7AB1E000-0000-4000-8000-000000000054',
  ServiceFacility: '7AB1E000-0000-4000-8000-000000000055',
  ServiceMaterial: '7AB1E000-0000-4000-8000-000000000056',
  ServiceMaterialOperation: '7AB1E000-0000-4000-8000-000000000057',
  StringTable: '7AB1E000-0000-4000-8000-000000000058',
} as const;

export const DemoTableIDs = { ...TableIDs, ...ownIds };
export type DemoTable = keyof typeof DemoTableIDs;

const table = (
  name: DemoTable,
  columns: string,
  more: Pick<TableDefinition, 'baseData' | 'defaults'> = {},
): TableDefinition => ({ name, id: DemoTableIDs[name], columns: columns.split(/\s+/), ...more });

const baseData = (name: DemoTable, columns: string, defaults?: Fields) =>
  table(name, columns, { baseData: 'first', defaults });
const deferredBaseData = (name: DemoTable, columns: string) => table(name, columns, { baseData: 'deferred' });

const address = 'Address City State ZipCode CountryCODE';
/** The columns that all lines of goods to be received have. */
const receipt = `OrderNumber LineNumber ProductID ProductNo Qty ReceivedQty RemainingQty ReportQuantity WarehouseID
  WarehouseLocationID TransactionDATE InternalStatus LotNumber DeliveryNote IsArchived`;
const limits = `ExpectedValue RangeValueFrom RangeValueTo ExternalLimitFrom ExternalLimitTo AlarmLimitFrom AlarmLimitTo
  TrendLimit Operator1 Operator2 Operator3 Operator4 Operator5 Operator6 Operator7`;

const work: readonly TableDefinition[] = [
  table(
    'ServiceOrderHead',
    `OrderNumber InternalOrderNumber Status InternalStatus AccountID ContactID AgreementHeaderID
    ReferenceOrderCategory ReferenceOrderNumber ReferenceOrderLineNumber ServiceOrderTypeCODE ServiceWarrantyID
    CustomerOrderNumber YourReference FreeText2 WarrantyCheck ErrorReportDATE ShutdownFlag FacilityID`,
    { defaults: { Status: 20, WarrantyCheck: 8, ShutdownFlag: 0, ReferenceOrderCategory: 7 } },
  ),
  table('ServiceOrderHeadAddress', `ServiceOrderHeadID ${address} Name Phone AddressType`, {
    defaults: { AddressType: 7 },
  }),
  table(
    'ServiceAssignment',
    `ServiceOrderHeadID ServiceAssignmentNumber InternalAssignmentNumber Description Status InternalStatus
    AssignmentPlannedStartDATE AssignmentPlannedFinishDATE RequestedStartDATE RequestedFinishDATE PlannedCompletionTime
    EquipmentID EquipmentNumber EquipmentSerialNumber EquipmentProductID MainEquipmentID ServiceID ServiceCenterID
    ServiceReportStatus ServiceErrorSymptomCODE ServiceErrorSymptomText ServiceErrorCauseCODE ServiceErrorCauseText
    ServiceActionCODE ServiceActionText ItemCausingFailureProductNo ItemCausingFailureSerialNumber
    EquipmentBreakdownDATE EquipmentReadyDATE EquipmentOperationalDATE WarrantyIndicator
    NewVersion IsComplete TransactionReasonCODE TransactionReasonText ServiceAssignmentPriorityCODE UpdateDATE`,
    { defaults: { Status: 60, WarrantyIndicator: 0, NewVersion: 0 } },
  ),
  table(
    'ServiceAssignmentElement',
    `ServiceAssignmentID ElementNumber ElementType Status StatusChangeDATE CRMUserID EmployeeNumber RunTime
    InspectionIdentity NewVersion`,
    { defaults: { ElementNumber: 1, ElementType: 1, Status: 140, NewVersion: 0 } },
  ),
  table(
    'ServiceAssignmentTime',
    'ServiceAssignmentID ServiceAssignmentElementID CRMUserID Status UpdateDATE',
  ),
  table(
    'ServiceAssignmentElementValue',
    `ServiceAssignmentElementID ServiceCheckListTaskID SequenceNumber ReportedValue Remark UnitCODE ResultIdentity
    UpdateDATE ReportingDATE ReportingReponsible CRMUserID`,
  ),
  table(
    'ServiceAssignmentReportedTime',
    `ServiceAssignmentID TechnicianCRMUserID FacilityID TimeReportLineType Status LaborRunTimeHrs TravelTimeHrs
    ActualStartDATE ActualFinishDATE LabourChargeCODE LaborCostingTypeCODE TimeSuffix TransactionDATE UpdateDATE
    CreateDATE ApprovedDATE InjuryFreeFlag ForApproval TimeReportMode AutoReporting`,
    { defaults: { TimeReportLineType: 31, Status: 0, InjuryFreeFlag: 0, ForApproval: 0, TimeReportMode: 0 } },
  ),
  table(
    'ServiceLine',
    `ServiceAssignmentID TechnicianCRMUserID ServiceLineNumber InternalLineNumber LineType LineStatus IssueMethod
    PickingStatus Qty OrderedQty UsedQty ReportedQty ReportedPickQty IsComplete ProductID ProductNo ProductName
    ProductDescription SerialNumber QtyBasicUnitCODE WarehouseID WarehouseLocationID SalesPrice CostPrice
    ComponentPrice PriceOrigin CurrencyCODE LocalCurrencyCODE MiscCostStatus ActualStartDATE ActualFinishDATE Remark
    TransactionNumber`,
    { defaults: { ServiceLineNumber: 0, LineStatus: 0, MiscCostStatus: 0, ReportedQty: 0, IsComplete: 0 } },
  ),
  table(
    'ServiceLineAddress',
    `ServiceLineID AddressSource AddressType Place ${address} Name FromWarehouseID`,
    {
      defaults: { AddressSource: 0, AddressType: 0 },
    },
  ),
  /** Work that was taken away from a technician who has not confirmed it yet. */
  table(
    'DeallocatedWork',
    'CRMUserID ServiceAssignmentID ServiceAssignmentElementID OrderNumber ServiceAssignmentNumber TransactionDATE',
  ),
  table('SafetyCheckLog', 'ServiceAssignmentID TextLine1 TextData ReportingDATE SequenceNumbers'),
  table('ServiceLineText', 'ServiceLineID TextData'),
  table(
    'ServiceMiscCostLine',
    `ServiceAssignmentID ProductID ProductNo UsedQty SalesPrice CostPrice PriceOrigin MiscCostStatus Remark
    ReferenceOrderLineNumber TechnicianCRMUserID`,
    { defaults: { MiscCostStatus: 0 } },
  ),
  table('ServiceRepairNotebook', 'ServiceAssignmentID TextData Status UpdateDATE'),
  table(
    'ServiceAssignmentDocument',
    'ServiceAssignmentID GUVIdentifier Description Category Extension SignedBy Comment',
  ),
  table('Note', 'ServiceAssignmentID EquipmentID TextData'),
  table(
    'Opportunity',
    `AccountID ContactID Description Status ResponsibleCRMUserID CreateDATE ProductID ProductText Amount SalesPerson
    Responsible Phone EMail City CallBack StartDATE OutlookReminderDATE`,
    { defaults: { City: '', CallBack: 0 } },
  ),
  table('OperationService', 'ServiceAssignmentID ServiceID'),
  table('PurchaseOrderHead', 'OrderNumber Status'),
  table('PurchaseOrderLine', `PurchaseOrderHeadID ${receipt}`),
  table('DistributionOrderHead', 'OrderNumber Status'),
  table('DistributionOrderLine', `DistributionOrderHeadID ${receipt}`),
  table('PackageLine', `DistributionOrderLineID ${receipt}`),
  table(
    'AsBuiltRemoveInstall',
    `RemovalAsBuiltStructureID RemovalMainEquipmentID RemovalRegistrationNumber RemovalNextEquipmentID
    RemovalComponentEquipmentID RemovalPosition
    InstallAsBuiltStructureID InstallMainEquipmentID InstallRegistrationNumber InstallNextEquipmentID
    InstallComponentEquipmentID InstallPosition InstallComponentProductNo InstallComponentSerialNumber
    AsBuiltUpdTransTypeID AsBuiltUpdTransReasonCODE Status ReferenceOrderCategory ReferenceOrderNumber
    ReferenceOrderLineNumber TransactionDATE WarehouseID ResponsibleCRMUserID ServiceOrderHeadID ServiceAssignmentID`,
  ),
  table(
    'AsBuiltStructure',
    `MainEquipmentID Level EquipmentID ComponentEquipmentID ProductNo SerialNumber ProductName ComponentProductNo
    ComponentSerialNumber ComponentProductName Position PositionDescription Path PlaceHolder MeterReportingLevel
    ComponentMeter1 ComponentMeter2 ComponentMeter3 ComponentMeter4 Meter1Value Meter2Value Meter3Value Meter4Value
    Enabled TransactionCode HasPending HasFailed Completed`,
    { defaults: { PlaceHolder: 0, Enabled: true, HasPending: false, HasFailed: false, Completed: false } },
  ),
  table(
    'AsBuiltStructureMeters',
    `MainEquipmentID Position ComponentProductNo ComponentSerialNumber MeterIdentifier MeterIdentifierExtendedID
    Description MeterValueSinceNew LastMeterReadingValue LastMeterReadingDATE MeterUsage NumberOfDecimals`,
  ),
  // What was passed on to the back office, and what it said.
  table(
    'ORREXRequestTable',
    `TransactionType TableID Key ServiceAssignmentID ElementID RequestStatus ResponseErrorMessage CreateDATE
    CRMUserID`,
  ),
  table('MeterReading', 'EquipmentMeterID ServiceAssignmentID MeterEventDATE ReadingValue'),
  table('PrintJob', 'Document ServiceAssignmentID Contact Email'),
  table('Branding', 'ImageData ImageSuffix FontColor BackgroundColor UpdatedDATE'),
  table('Document', 'pid createdTS createdBy attributes contents'),
];

const reference: readonly TableDefinition[] = [
  baseData('StringTable', 'KeyValue Description'),
  baseData('Dialog', 'MainTableID Version XML ChangeDATE DialogLayoutID FormFactor Name'),
  baseData('DBdescriptionTable', 'SimpleName'),
  baseData('FileGeneric', 'StaticName FileData'),
  baseData('Code', 'Codegroupid Codegroupname GlobalCodeId Description Inactive EventParameter FlagField', {
    Inactive: 0,
    FlagField: 0,
  }),
  baseData(
    'CRMUser',
    `LoginName FirstName Surname EmployeeNumber SalesPersonIdentifier UserAlias Inactive FacilityID WarehouseID
    WarehouseLocationID RefWarehouseID LanguageID EMail KVTUserID AddShortcuts`,
    { Inactive: 0 },
  ),
  baseData('Facility', 'GlobalFacilityID Name WarehouseID DivisionID'),
  baseData('Division', 'Description CurrencyCODE'),
  baseData('Warehouse', 'WarehouseIdentifier Name Description FacilityID'),
  baseData('WarehouseLocation', 'WarehouseID WarehouseLocation Description'),
  baseData('Account', `AccountNumber Name1 ${address} Phone EMail Responsible`),
  baseData('AccountAddress', `AccountID Name ${address}`),
  baseData('AddressSource', 'Name'),
  baseData('EquipmentStatus', 'Name'),
  baseData('AgreementHeader', 'AccountID AgreementNumber CurrencyCODE'),
  baseData('Contact', 'AccountID ContactIdentifier Title FirstName Surname Phone CellPhone EMail'),
  baseData(
    'Equipment',
    `ProductID ProductNo SerialNumber AssetTag ManufacturerSerialNumber OriginIdentity ModelDescription City Status
    ModelSitePositionID`,
  ),
  baseData('EquipmentAccount', 'EquipmentID AccountID'),
  baseData('EquipmentLocation', `EquipmentID ${address}`),
  baseData('EquipmentAttribute', 'EquipmentID AttributeID AttributeValue AttributeValueAlpha'),
  baseData('Attribute', 'Description AttributeType'),
  baseData(
    'EquipmentMeter',
    `EquipmentID MeterIdentifier MeterIdentifierExtendedID Position LastMeterReadingValue LastMeterReadingDATE
    MeterValueSinceNew MeterSinceNewLogDATE`,
  ),
  baseData('EquipmentMeterDescription', 'EquipmentMeterID Description'),
  baseData('MeterIdentifierExtended', 'MeterIdentifier MeterUsage NumberOfDecimals TimeUnit'),
  baseData('ProductMeter', 'ProductID MeterIdentifierExtendedID MeterIdentifier Mandatory OperationalUnit'),
  baseData(
    'Service',
    'Service ProductID ServiceCategory ComponentInstalled ShutdownFlag WarrantyCheck Description',
  ),
  baseData('ServiceFacility', 'ServiceID FacilityID'),
  baseData('ServiceCenterOpElement', 'ServiceCenterID ElementNumber ElementType InspectionIdentity'),
  baseData('ServiceCheckList', 'InspectionIdentity InspectionSkill InspectionSkillCODE'),
  baseData(
    'ServiceCheckListTask',
    `ServiceCheckListID Description LineNumber ResultIdentity ResultUnitCODE UnitCODE UpdateDATE ${limits}`,
  ),
  baseData('ServiceCheckListResult', 'ResultIdentity Description ResultType NoOfDecimals'),
  baseData('ServiceCheckListResultValue', 'ServiceCheckListResultID ExpectedValue Name Description'),
  baseData('ServiceWarranty', 'EquipmentID ServiceWarrantyTypeID Description ValidFromDATE ValidToDATE'),
  baseData('ServiceWarrantyType', 'Description'),
  baseData('ModelSite', 'ModelSite Description MultiOps'),
  baseData('ModelSitePosition', 'ModelSiteID Position HigherPositionID Name ProductNo Description Status'),
  baseData('ProductStructureOperation', 'ProductID OperationNumber SeqNo Description'),
  baseData('ProductStructureMaterial', 'ProductStructureOperationID ProductID Quantity SequenceNumber'),
  baseData('ServiceMaterial', 'ServiceFacilityID ProductNo BasicUnitCode Quantity'),
  baseData(
    'ServiceMaterialOperation',
    'ServiceFacilityID ProductStructureOperationID ProductStructureMaterialID OperationNumber',
  ),
  deferredBaseData(
    'Product',
    `ProductNo BasicUnitCODE LotControl InventoryAccounting NonMaterialType SalesPrice NumberOfPriceDecimals
    NumberOfQuantityDecimals ModelSite ProductGroupID`,
  ),
  deferredBaseData('ProductDescription', 'ProductID ProductName ProductDescription LanguageID'),
  deferredBaseData('ProductGroup', 'ProductGroupNo ItemCategory'),
  deferredBaseData(
    'ProductWarehouse',
    'ProductID WarehouseID WarehouseLocationID SerialNumber IssueMethod StockQuantity',
  ),
];

export const tables = [...work, ...reference];
