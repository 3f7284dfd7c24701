import { storedJson, storedText } from 'tavrin-common/common/storage/LocalStore';

/** Name of a status → its number. */
export type StatusNumbers = Readonly<Record<string, number>>;
/** Name of a status → names of those that may follow. */
export type StatusFlow = Readonly<Record<string, readonly string[]>>;

const statusList = storedJson<StatusNumbers | null>('KEY_STATUS_LIST_STORAGE', null);
const statusFlow = storedJson<StatusFlow | null>('KEY_STATUS_FLOW_STORAGE', null);
const revertFlow = storedJson<StatusFlow | null>('KEY_REVERT_STATUS_FLOW_STORAGE', null);

/** The server says "Accepted" for what the app calls "Assigned". */
function withoutAccepted<T>(list: Readonly<Record<string, T>>): Record<string, T> {
  const { Accepted, ...others } = list;
  return Accepted === undefined ? others : { ...others, Assigned: Accepted };
}

function nextOf(status: string, names: readonly string[]): readonly string[] {
  const next = names
    .filter((name) => !(status === 'Assigned' && name === 'Dispatched'))
    .map((name) => (name === 'Accepted' || name === 'Dispatched' ? 'Assigned' : name));
  // "Reset" leads to the same place.
  const isDouble = next.includes('Assigned') && next.includes('Reset');
  return [...new Set(isDouble ? next.toSpliced(next.indexOf('Assigned'), 1) : next)];
}

/** "Dispatched" and "Reset" go on as "Assigned" does. */
function renamedFlow(flow: StatusFlow): StatusFlow {
  if (!flow.Accepted) return flow;
  const renamed = Object.fromEntries(
    Object.entries(withoutAccepted(flow)).map(([status, names]) => [status, nextOf(status, names)]),
  );
  const next = renamed.Assigned ?? [];
  return { ...renamed, Reset: next, Dispatched: next };
}

/** A stored switch that is on only when stored as exactly "true". */
function storedSwitch(key: string) {
  const value = storedText(key);
  return {
    save: (isOn: unknown): void => value.set(String(isOn)),
    isOn: (): boolean => value.get() === 'true',
  };
}
const technicianMandatory = storedSwitch('TECH_SIGNATURE_MANDATORY');
const customerMandatory = storedSwitch('CUST_SIGNATURE_MANDATORY');
const hideDatePicker = storedSwitch('HIDE_DATE_PICKER_ON_STATUS_CHANGE');
const technicianMultiple = storedSwitch('TECH_SIGNATURE_MULTIPLE_ENABLED');
const customerMultiple = storedSwitch('CUSTOMER_SIGNATURE_MULTIPLE_ENABLED');

/** Which status of an assignment may follow which, and what a change asks for: defined by the server. */
export const StatusFlowLocalStorage = {
  /** Whether statuses can be changed at all. */
  isKnown: (): boolean => statusList.get() !== null && statusFlow.get() !== null,
  saveStatusListStorage: (list: StatusNumbers): void => statusList.set(withoutAccepted(list)),
  retrieveStatusListStorage: statusList.get,
  /** The status list the other way round, as lists and forms take it: number → name. */
  getStatusNames: (): Record<string, string> =>
    Object.fromEntries(Object.entries(statusList.get() ?? {}).map(([name, number]) => [number, name])),

  saveStatusFlowStorage: (flow: StatusFlow): void => statusFlow.set(renamedFlow(flow)),
  retrieveStatusFlowStorage: statusFlow.get,

  /** Stores the revert flow as it came. */
  saveRevertStatusFlowStorage: revertFlow.set,
  /** The steps back from that status. */
  getRevertActionStatusBasedOnStatus: (status: string): readonly string[] => revertFlow.get()?.[status] ?? [],

  saveTechnicianSignatureMandatoryStorage: technicianMandatory.save,
  retrieveTechnicianSignatureMandatoryStorage: technicianMandatory.isOn,
  saveCustomerSignatureMandatoryStorage: customerMandatory.save,
  retrieveCustomerSignatureMandatoryStorage: customerMandatory.isOn,
  /** A status change then takes the current time without asking. */
  saveHideDatePickerOnStatusChange: hideDatePicker.save,
  retrieveHideDatePickerOnStatusChange: hideDatePicker.isOn,
  saveTechnicianSignatureMultipleEnabledStorage: technicianMultiple.save,
  retrieveTechnicianSignatureMultipleEnabledStorage: technicianMultiple.isOn,
  saveCustomerSignatureMultipleEnabledStorage: customerMultiple.save,
  retrieveCustomerSignatureMultipleEnabledStorage: customerMultiple.isOn,

  // This app uses nothing of what follows.
  retrieveRevertStatusFlowStorage: revertFlow.get,
};
