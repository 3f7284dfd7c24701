import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityRecord } from '../common/records/uploads';
import type { Technician } from '../common/storage/CRMUserLocalStorage';
import { isRecord } from '../core/isRecord';
import type { ReadMode } from '../core/types';
import {
  isFilledRecord,
  isList,
  isRecordOrNone,
  isStatusFlow,
  isStatusList,
  isTemplateList,
} from './answerForms';
import { isRefusedForGood } from './assignments/requireAll';
import { confirmSignIn } from './executor/confirmSignIn';
import { isRefusal } from './executor/errorText';
import { inGroups } from './executor/inGroups';
import { JSON_HEADERS } from './executor/queueWrite';
import { SettingsService } from './SettingsService';
import { WebAPIExecutor } from './WebAPIExecutor';

type StatusFlow = Readonly<Record<string, readonly string[]>>;

/** What a status change asks for, as the last settings say. */
export interface StatusSwitches {
  readonly technicianSignatureMandatory: string;
  readonly customerSignatureMandatory: string;
  readonly hideDatePickerOnStatusChange: string;
  readonly repstosignoffmultipletimes: string;
  readonly techtosignoffmultipletimes: string;
}
/** The server's answers, as they came. */
export interface VoklOnlyBaseDataResult extends StatusSwitches {
  /** Numbers by name. */
  readonly statusList: Readonly<Record<string, number>>;
  /** What may follow each status. */
  readonly statusFlow: StatusFlow;
  readonly statusRevertFlow: StatusFlow;
  readonly techniciansInOwnOrgAndChildUnit: readonly Technician[];
  readonly latestOrderNumber: { readonly LatestOrderNumber: string } | null;
  readonly allBaseDataTable: readonly EntityRecord[];
  /** `deltaupdate`: "true" when base data is loaded as differences. */
  readonly offlineSettings: { readonly deltaupdate?: string };
}

/** What a download has brought. */
export interface VoklOnlyBaseDataDownload {
  /** Without what the server has refused, or not answered. */
  readonly answers: StatusSwitches & Partial<VoklOnlyBaseDataResult>;
  /** Why something is missing that another try may bring, or without which nobody can work. */
  readonly failure?: Error;
  /** False: the server has answered something with an empty record, and may have more to say another time. */
  readonly isWhole: boolean;
}

type Form = (body: unknown) => boolean;
const ask = <T>(urlResource: string, isWellFormed?: Form, mode: ReadMode = 'WAIT_FOR_NETWORK') =>
  WebAPIExecutor.getRequest<T>({ urlResource, headers: JSON_HEADERS, zelk: { mode, isWellFormed } });

type Answers = Omit<VoklOnlyBaseDataResult, keyof StatusSwitches>;
type Steps<T> = { readonly [K in keyof T]: (mode?: ReadMode) => Promise<T[K]> };
type StatusAnswers = Pick<Answers, 'statusList' | 'statusFlow' | 'statusRevertFlow'>;

const STATUS_STEPS: Steps<StatusAnswers> = {
  statusList: (mode) => ask('/ServiceAssignment/GetStatusList', isStatusList, mode),
  statusFlow: (mode) => ask('/ServiceAssignment/StatusFlow', isStatusFlow, mode),
  statusRevertFlow: (mode) => ask('/ServiceAssignment/RevertStatusFlow', isStatusFlow, mode),
};
/** The steps of the download. */
const STEPS: Steps<Answers> = {
  ...STATUS_STEPS,
  techniciansInOwnOrgAndChildUnit: () => ask('/CRMUser/TechniciansInOwnOrgAndChildUnit', isList),
  latestOrderNumber: () => ask('/ServiceAssignment/LatestOrderNumber', isRecordOrNone),
  allBaseDataTable: () => ask('/OfflineRequest/AllBaseDataTable?ApplicationType=VOKL', isList),
  offlineSettings: () => ask('/OfflineRequest/Settings', isRecord),
};
const REGISTRY = '/DBRegistry/GetAll';
/** Nobody can work without these. */
const NEEDED: readonly string[] = ['statusList', 'statusFlow'] satisfies (keyof Answers)[];

/** The features that make costs records of their own. */
const COST_RECORDS = ['PredefinedMiscCostForTkw402', 'UseTkw402MiForMiscCost'] as const;

/** Lists the empty records that are asked for so that the core keeps them: new ones can then be made without a network. */
const templates = (): readonly (readonly [address: string, isWellFormed: Form])[] => [
  ['/ServiceAssignment/CreateMultiple', isTemplateList],
  ['/ServiceAssignment/CreateMultiple/WorkOrder', isTemplateList],
  ['/ServiceAssignment/CreateMultiple/WorkRequest', isTemplateList],
  ['/ServiceLine/Create', isFilledRecord],
  ...[1, 10, 11, 12, 13, 2, 3, 4].map(
    (type) => [`/ServiceLine/CreateMultiple?LineType=${type}`, isTemplateList] as const,
  ),
  ['/ServiceAssignmentDocument/Create', isFilledRecord],
  ['/ServiceRepairNotebook/Create', isFilledRecord],
  ['/Opportunity/Create', isFilledRecord],
  ...(IsFeatureEnabled('EnhancedTimeReporting')
    ? [['/ServiceAssignmentReportedTime/Create', isFilledRecord] as const]
    : []),
  ...(COST_RECORDS.some(IsFeatureEnabled) ? [['/ServiceMiscCostLine/Create', isFilledRecord] as const] : []),
];

/** What the app needs besides the tables of the base data. */
export const VoklOnlyBaseDataService = {
  /**
   * Downloads the data that only this application needs. `settled` names what an earlier try has brought, or the server has
   * refused for good: it is not asked for again. Rejects when the server refuses the user himself.
   */
  async downloadVoklOnlyBaseData(
    settled = new Set<string>(),
    sideBySide?: number,
  ): Promise<VoklOnlyBaseDataDownload> {
    const answers: Record<string, unknown> = {};
    const failures: Error[] = [];
    let isWhole = true;
    let refusal: unknown;
    const questions: readonly (readonly [name: string, read: () => Promise<unknown>])[] = [
      ...Object.entries(STEPS),
      ...templates().map(([address, isWellFormed]) => [address, () => ask(address, isWellFormed)] as const),
    ];
    const settle = async ([name, read]: (typeof questions)[number]): Promise<void> => {
      if (refusal || settled.has(name)) return;
      if (failures.length && !ZelkUtils.isServerUsable()) return;
      try {
        const answer = await read();
        if (isRecord(answer) && !Object.keys(answer).length) {
          isWhole = false;
          return;
        }
        if (name in STEPS) answers[name] = answer;
      } catch (error) {
        LoggerUtils.info(`[VoklOnlyBaseDataService] There is no ${name}: ${error}`); // the user may lack the right
        const word = isRefusal(error) ? (await confirmSignIn()).is : undefined;
        if (word === 'REFUSED') refusal = error;
        if (refusal) return; // it says nothing of this question
        const isFinal = word === 'ACCEPTED' || isRefusedForGood(error);
        if (!isFinal || NEEDED.includes(name)) failures.push(error as Error);
        if (!isFinal) return;
      }
      settled.add(name);
    };
    await inGroups(questions, settle, sideBySide);
    if (refusal) throw refusal;
    if (!failures.length && !settled.has(REGISTRY)) {
      await ask(REGISTRY).catch(() => undefined);
      settled.add(REGISTRY);
    }
    return {
      answers: { ...answers, ...(await VoklOnlyBaseDataService.readSwitches()) },
      failure: failures[0],
      isWhole,
    };
  },

  /** Gives what the device has kept of the last download about statuses. Rejects when something of it is missing. */
  async readKeptStatuses(): Promise<StatusAnswers> {
    const [statusList, statusFlow, statusRevertFlow] = await Promise.all([
      STATUS_STEPS.statusList('ONLY_FROM_CACHE'),
      STATUS_STEPS.statusFlow('ONLY_FROM_CACHE'),
      STATUS_STEPS.statusRevertFlow('ONLY_FROM_CACHE'),
    ]);
    return { statusList, statusFlow, statusRevertFlow };
  },

  readSwitches: async (): Promise<StatusSwitches> => ({
    technicianSignatureMandatory: await SettingsService.getTechnicianSignatureMandatory(),
    customerSignatureMandatory: await SettingsService.getCustomerSignatureMandatory(),
    hideDatePickerOnStatusChange: await SettingsService.getHideDatePickerOnStatusChange(),
    repstosignoffmultipletimes: await SettingsService.getCustomerSignatureMultipleEnabled(),
    techtosignoffmultipletimes: await SettingsService.getTechnicianSignatureMultipleEnabled(),
  }),
};
