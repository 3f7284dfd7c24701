// The server's tables and their columns, written down once. The app imports the types alone.

const address = 'Address City State ZipCode CountryCODE';
/** The columns that all lines of goods to be received have. */
const receipt = `
  OrderNumber LineNumber ProductID ProductNo Qty ReceivedQty RemainingQty ReportQuantity WarehouseID
  WarehouseLocationID TransactionDATE InternalStatus LotNumber DeliveryNote IsArchived`;
const limits = `
  ExpectedValue RangeValueFrom RangeValueTo ExternalLimitFrom ExternalLimitTo AlarmLimitFrom AlarmLimitTo
  TrendLimit Operator1 Operator2 Operator3 Operator4 Operator5 Operator6 Operator7`;

// All columns of each table but its primary key.
const workColumns = {
  ServiceOrderHead: `
    OrderNumber InternalOrderNumber Status InternalStatus AccountID ContactID AgreementHeaderID
    ReferenceOrderCategory ReferenceOrderNumber ReferenceOrderLineNumber ServiceOrderTypeCODE
    ServiceWarrantyID CustomerOrderNumber YourReference FreeText2 WarrantyCheck ErrorReportDATE ShutdownFlag
    FacilityID`,
  ServiceOrderHeadAddress: `ServiceOrderHeadID ${address} Name Phone AddressType`,
  ServiceAssignment: `
    ServiceOrderHeadID ServiceAssignmentNumber InternalAssignmentNumber Description Status InternalStatus
    AssignmentPlannedStartDATE AssignmentPlannedFinishDATE RequestedStartDATE RequestedFinishDATE
    PlannedCompletionTime EquipmentID EquipmentNumber EquipmentSerialNumber EquipmentProductID
    MainEquipmentID ServiceID ServiceCenterID ServiceReportStatus ServiceErrorSymptomCODE
    ServiceErrorSymptomText ServiceErrorCauseCODE ServiceErrorCauseText ServiceActionCODE ServiceActionText
    ItemCausingFailureProductNo ItemCausingFailureSerialNumber EquipmentBreakdownDATE EquipmentReadyDATE
    EquipmentOperationalDATE WarrantyIndicator MainService NewVersion IsComplete TransactionReasonCODE
    TransactionReasonText ServiceAssignmentPriorityCODE UpdateDATE`,
  ServiceAssignmentElement: `
    ServiceAssignmentID ElementNumber ElementType Status StatusChangeDATE CRMUserID EmployeeNumber RunTime
    InspectionIdentity NewVersion`,
  ServiceAssignmentTime: 'ServiceAssignmentID ServiceAssignmentElementID CRMUserID Status UpdateDATE',
  ServiceAssignmentElementValue: `
    ServiceAssignmentElementID ServiceCheckListTaskID SequenceNumber ReportedValue Remark UnitCODE
    ResultIdentity UpdateDATE ReportingDATE ReportingReponsible CRMUserID`,
  ServiceAssignmentReportedTime: `
    ServiceAssignmentID TechnicianCRMUserID FacilityID TimeReportLineType Status LaborRunTimeHrs
    TravelTimeHrs ActualStartDATE ActualFinishDATE LabourChargeCODE LaborCostingTypeCODE TimeSuffix
    TransactionDATE UpdateDATE CreateDATE ApprovedDATE InjuryFreeFlag ForApproval TimeReportMode
    AutoReporting RejectionReasonCODE RejectionReasonText`,
  ServiceLine: `
    ServiceAssignmentID TechnicianCRMUserID ServiceLineNumber InternalLineNumber LineType LineStatus
    IssueMethod PickingStatus Qty OrderedQty UsedQty ReportedQty ReportedPickQty IsComplete ProductID
    ProductNo ProductName ProductDescription SerialNumber QtyBasicUnitCODE WarehouseID WarehouseLocationID
    SalesPrice CostPrice ComponentPrice PriceOrigin CurrencyCODE LocalCurrencyCODE MiscCostStatus
    ActualStartDATE ActualFinishDATE Remark TransactionNumber CodeGlobalCodeId`,
  ServiceLineAddress: `ServiceLineID AddressSource AddressType Place ${address} Name FromWarehouseID`,
  DeallocatedWork: `
    CRMUserID ServiceAssignmentID ServiceAssignmentElementID OrderNumber ServiceAssignmentNumber
    TransactionDATE`,
  SafetyCheckLog: 'ServiceAssignmentID TextLine1 TextData ReportingDATE SequenceNumbers',
  ServiceLineText: 'ServiceLineID TextData',
  ServiceMiscCostLine: `
    ServiceAssignmentID ProductID ProductNo UsedQty SalesPrice CostPrice PriceOrigin MiscCostStatus Remark
    ReferenceOrderLineNumber ServiceLineNumber TechnicianCRMUserID`,
  ServiceRepairNotebook: 'ServiceAssignmentID TextData Status UpdateDATE',
  ServiceAssignmentDocument: `
    ServiceAssignmentID GUVIdentifier Description Category Extension SignedBy Comment`,
  Note: 'ServiceAssignmentID EquipmentID TextData',
  Opportunity: `
    AccountID ContactID Description Status ResponsibleCRMUserID CreateDATE ProductID ProductText Amount
    SalesPerson Responsible Phone EMail City CallBack StartDATE OutlookReminderDATE`,
  OperationService: 'ServiceAssignmentID ServiceID',
  PurchaseOrderHead: 'OrderNumber Status',
  PurchaseOrderLine: `PurchaseOrderHeadID ${receipt}`,
  DistributionOrderHead: 'OrderNumber Status',
  DistributionOrderLine: `DistributionOrderHeadID ${receipt}`,
  PackageLine: `DistributionOrderLineID ${receipt}`,
  AsBuiltRemoveInstall: `
    RemovalAsBuiltStructureID RemovalMainEquipmentID RemovalRegistrationNumber RemovalNextEquipmentID
    RemovalComponentEquipmentID RemovalPosition InstallAsBuiltStructureID InstallMainEquipmentID
    InstallRegistrationNumber InstallNextEquipmentID InstallComponentEquipmentID InstallPosition
    InstallComponentProductNo InstallComponentSerialNumber AsBuiltUpdTransTypeID AsBuiltUpdTransReasonCODE
    Status ReferenceOrderCategory ReferenceOrderNumber ReferenceOrderLineNumber TransactionDATE WarehouseID
    ResponsibleCRMUserID ServiceOrderHeadID ServiceAssignmentID`,
  AsBuiltStructure: `
    MainEquipmentID Level EquipmentID ComponentEquipmentID ProductNo SerialNumber ProductName
    ComponentProductNo ComponentSerialNumber ComponentProductName Position PositionDescription Path
    PlaceHolder MeterReportingLevel ComponentMeter1 ComponentMeter2 ComponentMeter3 ComponentMeter4
    Meter1Value Meter2Value Meter3Value Meter4Value Enabled TransactionCode HasPending HasFailed Completed`,
  AsBuiltStructureMeters: `
    MainEquipmentID Position ComponentProductNo ComponentSerialNumber MeterIdentifier
    MeterIdentifierExtendedID Description MeterValueSinceNew LastMeterReadingValue LastMeterReadingDATE
    MeterUsage NumberOfDecimals`,
  ORREXRequestTable: `
    TransactionType TableID Key ServiceAssignmentID ElementID RequestStatus ResponseErrorMessage CreateDATE
    CRMUserID ElementStatus`,
  MeterReading: 'EquipmentMeterID ServiceAssignmentID MeterEventDATE ReadingValue',
  PrintJob: 'Document ServiceAssignmentID Contact Email',
  Branding: 'ImageData ImageSuffix FontColor BackgroundColor UpdatedDATE',
  Document: 'pid createdTS createdBy attributes contents',
} as const;

/** Tables that devices hold as a whole. */
export const baseDataColumns = {
  StringTable: 'KeyValue Description',
  Dialog: 'MainTableID Version XML ChangeDATE DialogLayoutID FormFactor Name',
  DBdescriptionTable: 'SimpleName',
  FileGeneric: 'StaticName FileData',
  Code: 'Codegroupid Codegroupname GlobalCodeId Description Inactive EventParameter FlagField',
  CRMUser: `
    LoginName FirstName Surname EmployeeNumber SalesPersonIdentifier UserAlias Inactive FacilityID
    WarehouseID WarehouseLocationID RefWarehouseID LanguageID EMail KVTUserID AddShortcuts`,
  Facility: 'GlobalFacilityID Name WarehouseID DivisionID',
  Division: 'Description CurrencyCODE',
  Warehouse: 'WarehouseIdentifier Name Description FacilityID',
  WarehouseLocation: 'WarehouseID WarehouseLocation Description',
  Account: `AccountNumber Name1 ${address} Phone EMail Responsible`,
  AccountAddress: `AccountID Name ${address}`,
  AddressSource: 'Name',
  EquipmentStatus: 'Name',
  AgreementHeader: 'AccountID AgreementNumber CurrencyCODE',
  Contact: 'AccountID ContactIdentifier Title FirstName Surname Phone CellPhone EMail',
  Equipment: `
    ProductID ProductNo SerialNumber AssetTag ManufacturerSerialNumber OriginIdentity ModelDescription City
    Status ModelSitePositionID`,
  EquipmentAccount: 'EquipmentID AccountID',
  EquipmentLocation: `EquipmentID ${address}`,
  EquipmentAttribute: 'EquipmentID AttributeID AttributeValue AttributeValueAlpha',
  Attribute: 'Description AttributeType',
  EquipmentMeter: `
    EquipmentID MeterIdentifier MeterIdentifierExtendedID Position LastMeterReadingValue
    LastMeterReadingDATE MeterValueSinceNew MeterSinceNewLogDATE`,
  EquipmentMeterDescription: 'EquipmentMeterID Description',
  MeterIdentifierExtended: 'MeterIdentifier MeterUsage NumberOfDecimals TimeUnit',
  ProductMeter: 'ProductID MeterIdentifierExtendedID MeterIdentifier Mandatory OperationalUnit',
  Service: 'Service ProductID ServiceCategory ComponentInstalled ShutdownFlag WarrantyCheck Description',
  ServiceFacility: 'ServiceID FacilityID',
  ServiceCenterOpElement: 'ServiceCenterID ElementNumber ElementType InspectionIdentity',
  ServiceCheckList: 'InspectionIdentity InspectionSkill InspectionSkillCODE',
  ServiceCheckListTask: `
    ServiceCheckListID Description LineNumber ResultIdentity ResultUnitCODE UnitCODE UpdateDATE ${limits}`,
  ServiceCheckListResult: 'ResultIdentity Description ResultType NoOfDecimals',
  ServiceCheckListResultValue: 'ServiceCheckListResultID ExpectedValue Name Description',
  ServiceWarranty: 'EquipmentID ServiceWarrantyTypeID Description ValidFromDATE ValidToDATE',
  ServiceWarrantyType: 'Description',
  ModelSite: 'ModelSite Description MultiOps',
  ModelSitePosition: 'ModelSiteID Position HigherPositionID Name ProductNo Description Status',
  ProductStructureOperation: 'ProductID OperationNumber SeqNo Description',
  ProductStructureMaterial: 'ProductStructureOperationID ProductID Quantity SequenceNumber',
  ServiceMaterial: 'ServiceFacilityID ProductNo BasicUnitCode Quantity',
  ServiceMaterialOperation: `
    ServiceFacilityID ProductStructureOperationID ProductStructureMaterialID OperationNumber`,
  Product: `
    ProductNo BasicUnitCODE LotControl InventoryAccounting NonMaterialType SalesPrice SalesPriceCurrencyCODE
    NumberOfPriceDecimals NumberOfQuantityDecimals ModelSite ProductGroupID`,
  ProductDescription: 'ProductID ProductName ProductDescription LanguageID',
  ProductGroup: 'ProductGroupNo ItemCategory',
  ProductWarehouse: `
    ProductID WarehouseID WarehouseLocationID SerialNumber IssueMethod StockQuantity PrimaryStatus Status`,
} as const;

export const tableColumns = { ...workColumns, ...baseDataColumns };

type Words<Text extends string> = Text extends `${infer Line}\n${infer Rest}`
  ? Words<Line> | Words<Rest>
  : Text extends `${infer Word} ${infer Rest}`
    ? Word | Words<Rest>
    : Text;

export type TableName = keyof typeof tableColumns;
export type BaseDataTable = keyof typeof baseDataColumns;
export type ColumnOf<Table extends TableName> =
  'PrimaryKey' | Exclude<Words<(typeof tableColumns)[Table]>, ''>;
/** What the app may name. A record may hold more: organisations have columns of their own. */
export type RecordOf<Table extends TableName> = { [Column in ColumnOf<Table>]?: unknown };
/** What the server adds to the rows of lists. */
type AddedColumn =
  | `ORREXRequestTable.${'ORREXRequestTableID' | 'RequestStatus'}`
  | 'ORREXResponseTable.ResponseErrorMessage'
  | 'ServiceAssignment.NumberOfTransactionErrors'
  | 'ServiceMiscCostItem.MandatoryApprovalExpenses'
  | `${'ServiceAssignmentDocument' | 'sad'}.GUVIdentifier`
  // Goods that are expected come from several tables.
  | `OrderLine.${'OrderNumber' | 'InternalStatus'}`
  | 'MainTableID';
/** A column as the app names it in a list. Lists call a table's key "Product.ProductID". */
export type ColumnName =
  AddedColumn | { [Table in TableName]: `${Table}.${ColumnOf<Table> | `${Table}ID`}` }[TableName];
