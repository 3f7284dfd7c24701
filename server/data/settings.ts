import { electricalSafety, normalHours, standardRate } from './codes';

/** How the field service works here. An empty text means "not set", which is not the same as "false". */
export const fieldServiceSettings = {
  usehourfortimereporting: 'true',
  usestartstopfortimereporting: 'true',
  syncPointsStatus: '145,180,189,190',
  materiallinewithlinetype0: 'true',
  materiallinewithlinetype1: '',
  materiallinewithlinetype2: '',
  materiallinewithlinetype3: '',
  misccostlinesforapproval: 'true',
  timereportstravellabor: 'true',
  consolidatedfacility: '',
  defaultTranTypeForInstall: 'INST',
  defaultTranTypeForRemoval: 'REMV',
  enableMandatoryMeterReport: 'true',
  mandatoryMeterReportBeforeInstall: 'false',
  mandatoryMeterReportBeforeRemove: 'true',
  useMainFacilityWarehouse: 'true',
  otherVanWarehouse: 'true',
  shownWarehouseList: '0,1,2,3,4,5',
  reportingsafetyinspectionmandatory: 'true',
  scanassettagmandatory: 'false',
  logsafetycheckevent: 'true',
  reportsafetyinspectionagaintaskfailed: 'true',
  inspectionsSkillCodes: electricalSafety,
  seviceerrorreport: 'true',
  confirmservicereportasdefinite: '190',
  traveltimeitemnumber: 'TRAVEL',
  worktimeitemnumber: 'WORK',
  autoreporttime: 'false',
  defaultautoreporttimelabchargecode: standardRate,
  defaultautoreporttimelabcosttype: normalHours,
  defaultautoreporttimetravchargecode: standardRate,
  defaultautoreporttimetravcosttype: normalHours,
  disableprintprompt: 'true',
  reportwhenruntimeiszero: 'false',
  timereportingpriortooperationcompletion: '2',
  allowtechtoreportearlierdatesandtimes: 'true',
  stopfetchingdataafterfilterresult: 'false',
  enableservicehistoryretrieval: 'true',
  techniciansignaturemandatory: 'true',
  customersignaturemandatory: 'true',
  hidedatepickeronstatuschange: 'false',
  repstosignoffmultipletimes: 'false',
  techtosignoffmultipletimes: 'false',
  locale: 'en-GB',
  timezone: 'Europe/London',
} as const;

/**
 * What a good office sets beyond that, so that a technician types and confirms little: each step takes the present time, travel
 * and labor report themselves, each step sends at once what waits of its job, and parts are ordered at once.
 */
export const easySettings = {
  hidedatepickeronstatuschange: 'true',
  autoreporttime: 'true',
  syncPointsStatus: '140,141,142,144,145,146,151,152,153,180,189,190',
  materiallinewithlinetype1: 'true',
  materiallinewithlinetype2: 'true',
  materiallinewithlinetype3: 'true',
} as const;

/** The settings of the base data; the interval is in seconds. */
export const baseDataSettings = { pollinginterval: '20' } as const;

/** Whether devices load only what has changed in the base data since their last load. */
export const offlineSettings = { deltaupdate: 'false' } as const;

/** What becomes of a second started operation: 0 it is refused, 1 it is allowed, 2 it stops the first. */
export const reportingSettings = { AllowParallelOperation: '0' } as const;

/** Whether devices use the document server, and whether they reach it through the gateway only: "1" or "0". */
export const documentSettings = { usekabroguv: '1', useorrexapi: '0' } as const;

/**
 * How the gateway differs from the servers behind it: the domain that it adds to its users' names, whether the documents
 * have a client of their own there, and whether those who come through it reach the documents at their own server.
 */
export const gatewaySettings = { userdomain: '', documentclient: '0', documentsbeside: '0' } as const;

export const allSettings = {
  ...fieldServiceSettings,
  ...baseDataSettings,
  ...offlineSettings,
  ...reportingSettings,
  ...documentSettings,
  ...gatewaySettings,
};
export type SettingName = keyof typeof allSettings;
