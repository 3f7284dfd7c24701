import {
  StatusType,
  statusTypeName,
  TimeReportingPriorToOperationCompletionTypes,
  WarehouseType,
} from '../../common/constants';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';

/** Element → its text. */
export type SettingsDocument = Readonly<Record<string, string>>;

/** Reads a settings document of the server, XML in base64 with one element for each value. Throws when it is none. */
export function readSettingsDocument(fileData: string, root: string): SettingsDocument {
  const elements = StringUtils.transformXmlBase64toJson(fileData)?.[root];
  if (typeof elements !== 'object' || Array.isArray(elements))
    throw new Error(`The settings document has no element "${root}"`);
  const texts = Object.entries(elements).map(([name, element]) => {
    const text = typeof element === 'object' && '#text' in element ? element['#text'] : '';
    return [name, [text].flat().join('').trim()];
  });
  return Object.fromEntries(texts);
}

/** Between two questions for the outcome of what was sent. The server counts in seconds. */
export function readPollIntervalMs({ pollinginterval = '' }: SettingsDocument): number {
  const seconds = Number.parseInt(pollinginterval, 10);
  return (Number.isNaN(seconds) ? 20 : seconds) * 1_000;
}

// Each reads '' as well: a value that is not set, or not yet known.
const text = (value: string): string => value;
const isOn = (value: string): boolean => StringUtils.isTrue(value);
const isExactlyOn = (value: string): boolean => value === 'true';
const isSet = (value: string): boolean => !['', 'false'].includes(value.toLowerCase());
const list = (value: string): readonly string[] => value.split(/[\s,]+/).filter(Boolean);

/** Gives the names and the numbers of status codes, in their order. A code without a name has undefined in its place. */
export function getSyncPoints(codes?: readonly string[] | null) {
  const syncPointsStatusInNumeral = (codes ?? []).map(Number);
  return { syncPointsStatus: syncPointsStatusInNumeral.map(statusTypeName), syncPointsStatusInNumeral };
}
function syncPoints(value: string) {
  const { syncPointsStatus, syncPointsStatusInNumeral } = getSyncPoints(list(value));
  return { status: syncPointsStatus, statusInNumeral: syncPointsStatusInNumeral };
}
function warehouses(value: string): readonly WarehouseType[] {
  const all = Object.values(WarehouseType);
  const wanted = list(value).map(Number);
  return value ? wanted.flatMap((type) => all.find((known) => known === type) ?? []) : all;
}

/** How the field service works: by the getter of `SettingsStore`, the element and how its text is read. */
const SERVER_SETTINGS = {
  // Time
  getUseHourForTimeReporting: ['usehourfortimereporting', isOn],
  getUseStartStopForTimeReporting: ['usestartstopfortimereporting', isOn],
  getReportWhenRuntimeIsZero: ['reportwhenruntimeiszero', isOn],
  getAllowTechToReportEarlierDatesAndTimes: ['allowtechtoreportearlierdatesandtimes', isOn],
  getTimeReportingPriorToOperationCompletion: [
    'timereportingpriortooperationcompletion',
    (value: string) =>
      ParseUtils.parseWithDefault(value, TimeReportingPriorToOperationCompletionTypes.NO_STOP),
  ],
  getTravelTimeItemNumber: ['traveltimeitemnumber', text],
  getWorkTimeItemNumber: ['worktimeitemnumber', text],
  getAutoreportTime: ['autoreporttime', isOn],
  getDefaultAutoReportTimeLabChargeCode: ['defaultautoreporttimelabchargecode', text],
  getDefaultAutoReportTimeLabCostType: ['defaultautoreporttimelabcosttype', text],
  getDefaultAutoReportTimeTravChargeCode: ['defaultautoreporttimetravchargecode', text],
  getDefaultAutoReportTimeTravCostType: ['defaultautoreporttimetravcosttype', text],

  // When pending changes are sent
  getSyncPointsStatus: ['syncPointsStatus', syncPoints],
  getMaterialLineWithLineType0: ['materiallinewithlinetype0', isSet],
  getMaterialLineWithLineType1: ['materiallinewithlinetype1', isSet],
  getMaterialLineWithLineType2: ['materiallinewithlinetype2', isSet],
  getMaterialLineWithLineType3: ['materiallinewithlinetype3', isSet],
  getMiscCostLinesForApproval: ['misccostlinesforapproval', isSet],
  getTimeReportsTravelLabor: ['timereportstravellabor', isSet],
  getServiceErrorReport: ['seviceerrorreport', isSet],

  // Material
  getMainTechWarehouse: ['useMainFacilityWarehouse', isOn],
  getOtherTechWarehouse: ['otherVanWarehouse', isOn],
  getShownWarehouseList: ['shownWarehouseList', warehouses],

  // Equipment and its parts
  getDefaultTranTypeForInstall: ['defaultTranTypeForInstall', text],
  getDefaultTranTypeForRemoval: ['defaultTranTypeForRemoval', text],
  getEnableMandatoryMeterReport: ['enableMandatoryMeterReport', isOn],
  getMandatoryMeterReportBeforeInstall: ['mandatoryMeterReportBeforeInstall', isOn],
  getMandatoryMeterReportBeforeRemove: ['mandatoryMeterReportBeforeRemove', isOn],
  getEnableServiceHistoryRetrieval: ['enableservicehistoryretrieval', isOn],

  // Safety checks
  getScanAssetTagMandatory: ['scanassettagmandatory', isExactlyOn],
  getReportSafetyInspection: ['reportingsafetyinspectionmandatory', isExactlyOn],
  getReportSafetyInspectionTaskFailed: ['reportsafetyinspectionagaintaskfailed', isExactlyOn],
  getLogSafetyCheckEvent: ['logsafetycheckevent', isExactlyOn],
  /** None: tasks of every skill count. */
  getSelectedInspectionSkillCodes: ['inspectionsSkillCodes', list],

  // Others
  getConsolidatedFacility: ['consolidatedfacility', text],
  /** The status at which a preliminary service report becomes definite. */
  getConfirmServiceReportAsDefinite: [
    'confirmservicereportasdefinite',
    (value: string) => ParseUtils.parseWithDefault(value, StatusType.WorkApprovedByCustomer),
  ],
  getDisablePrintPrompt: ['disableprintprompt', isOn],
  getStopFetchingDataAfterFilterResult: ['stopfetchingdataafterfilterresult', isOn],
  getServerLocale: ['locale', text],
  getServerTimeZone: ['timezone', text],
} as const;
type Names = keyof typeof SERVER_SETTINGS;

export type ServerSettings = { readonly [N in Names]: ReturnType<(typeof SERVER_SETTINGS)[N][1]> };

export function readServerSettings(document: SettingsDocument): ServerSettings {
  const values = Object.entries(SERVER_SETTINGS).map(([name, [element, read]]) => [
    name,
    read(document[element] ?? ''),
  ]);
  return Object.fromEntries(values);
}
