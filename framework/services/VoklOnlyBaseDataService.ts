import { LoggerUtils } from '../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityRecord } from '../common/records/uploads';
import type { Technician } from '../common/storage/CRMUserLocalStorage';
import { isUnanswered } from '../core/errors';
import { confirmSignIn } from './executor/confirmSignIn';
import { isRefusal } from './executor/errorText';
import { JSON_HEADERS } from './executor/queueWrite';
import { SettingsService } from './SettingsService';
import { WebAPIExecutor } from './WebAPIExecutor';

type StatusFlow = Readonly<Record<string, readonly string[]>>;

/** The server's answers, as they came. */
export interface VoklOnlyBaseDataResult {
  /** Numbers by name. */
  readonly statusList: Readonly<Record<string, number>>;
  /** What may follow each status. */
  readonly statusFlow: StatusFlow;
  readonly statusRevertFlow: StatusFlow;
  readonly techniciansInOwnOrgAndChildUnit: readonly Technician[];
  readonly latestOrderNumber: { readonly LatestOrderNumber: string } | null;
  readonly technicianSignatureMandatory: string;
  readonly customerSignatureMandatory: string;
  readonly hideDatePickerOnStatusChange: string;
  readonly repstosignoffmultipletimes: string;
  readonly techtosignoffmultipletimes: string;
  readonly allBaseDataTable: readonly EntityRecord[];
  /** `deltaupdate`: "true" when base data is loaded as differences. */
  readonly offlineSettings: { readonly deltaupdate?: string };
}

const ask = <T>(urlResource: string) =>
  WebAPIExecutor.getRequest<T>({ urlResource, headers: JSON_HEADERS, zelk: { mode: 'WAIT_FOR_NETWORK' } });

/** The steps of the download; they run one after the other, in this order. */
const STEPS: { readonly [K in keyof VoklOnlyBaseDataResult]: () => Promise<VoklOnlyBaseDataResult[K]> } = {
  statusList: () => ask('/ServiceAssignment/GetStatusList'),
  statusFlow: () => ask('/ServiceAssignment/StatusFlow'),
  statusRevertFlow: () => ask('/ServiceAssignment/RevertStatusFlow'),
  techniciansInOwnOrgAndChildUnit: () => ask('/CRMUser/TechniciansInOwnOrgAndChildUnit'),
  latestOrderNumber: () => ask('/ServiceAssignment/LatestOrderNumber'),
  technicianSignatureMandatory: SettingsService.getTechnicianSignatureMandatory,
  customerSignatureMandatory: SettingsService.getCustomerSignatureMandatory,
  hideDatePickerOnStatusChange: SettingsService.getHideDatePickerOnStatusChange,
  repstosignoffmultipletimes: SettingsService.getCustomerSignatureMultipleEnabled,
  techtosignoffmultipletimes: SettingsService.getTechnicianSignatureMultipleEnabled,
  allBaseDataTable: () => ask('/OfflineRequest/AllBaseDataTable?ApplicationType=VOKL'),
  offlineSettings: () => ask('/OfflineRequest/Settings'),
};

/** The features that make costs records of their own. */
const COST_RECORDS = ['PredefinedMiscCostForTkw402', 'UseTkw402MiForMiscCost'] as const;

/** Lists the empty records that are asked for so that the core keeps them: new ones can then be made without a network. */
const templates = (): readonly string[] => [
  '/ServiceAssignment/CreateMultiple',
  '/ServiceAssignment/CreateMultiple/WorkOrder',
  '/ServiceAssignment/CreateMultiple/WorkRequest',
  '/ServiceLine/Create',
  ...[1, 10, 11, 12, 13, 2, 3, 4].map((type) => `/ServiceLine/CreateMultiple?LineType=${type}`),
  '/ServiceAssignmentDocument/Create',
  '/ServiceRepairNotebook/Create',
  '/Opportunity/Create',
  ...(IsFeatureEnabled('EnhancedTimeReporting') ? ['/ServiceAssignmentReportedTime/Create'] : []),
  ...(COST_RECORDS.some(IsFeatureEnabled) ? ['/ServiceMiscCostLine/Create'] : []),
];

/** Asks for what a user may lack the right to. Without an answer it rejects. */
const askIfAllowed = (address: string): Promise<unknown> =>
  ask(address).catch((error: unknown) => {
    if (isUnanswered(error)) throw error;
    LoggerUtils.info(`[VoklOnlyBaseDataService - askIfAllowed] There is no ${address}: ${error}`);
  });

/** What the app needs besides the tables of the base data. */
export const VoklOnlyBaseDataService = {
  /** Downloads the data that only this application needs. Rejects with the first failure. */
  async downloadVoklOnlyBaseData(): Promise<VoklOnlyBaseDataResult> {
    try {
      const wantedTemplates = templates();
      const answers: [string, unknown][] = [];
      for (const [name, read] of Object.entries(STEPS)) answers.push([name, await read()]);
      for (const address of [...wantedTemplates, '/DBRegistry/GetAll']) await askIfAllowed(address);
      return Object.fromEntries(answers) as unknown as VoklOnlyBaseDataResult;
    } catch (error) {
      if (isRefusal(error)) await confirmSignIn();
      throw error;
    }
  },
};
