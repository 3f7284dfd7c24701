/** Clients show "Accepted" as "Assigned": its number is the one that assigned work has. */
export const statusList = {
  Rejected: 110,
  ToBeReassigned: 119,
  Assigned: 120,
  TechAllocated: 130,
  Dispatched: 131,
  Accepted: 140,
  TravelStarted: 141,
  TravelStopped: 142,
  ArrivedOnSite: 144,
  WorkStarted: 145,
  WorkStopped: 146,
  TravelBackStarted: 151,
  TravelBackStopped: 152,
  ArrivedOnDepot: 153,
  Deferred: 180,
  WorkCompleted: 189,
  WorkApprovedByCustomer: 190,
  CancelledNotification: 198,
  Cancelled: 199,
  Reset: 200,
  SafetyCheck: 201,
} as const;
type Status = keyof typeof statusList;
type Flow = Partial<Record<Status, readonly Status[]>>;

/** The statuses that may follow each status, in the order of the menu. */
export const statusFlow: Flow = {
  Dispatched: ['Accepted', 'Rejected', 'ToBeReassigned'],
  Accepted: ['TravelStarted', 'ArrivedOnSite', 'WorkStarted', 'Deferred', 'Rejected', 'ToBeReassigned'],
  TravelStarted: ['ArrivedOnSite', 'TravelStopped', 'Reset'],
  TravelStopped: ['TravelStarted', 'ArrivedOnSite', 'Reset'],
  // A door may be locked, or a part missing.
  ArrivedOnSite: ['WorkStarted', 'Deferred', 'Reset'],
  WorkStarted: ['WorkCompleted', 'WorkStopped', 'Deferred'],
  WorkStopped: ['WorkStarted', 'WorkCompleted', 'Deferred'],
  // The customer approves before anybody leaves.
  WorkCompleted: ['WorkApprovedByCustomer', 'WorkStarted'],
  TravelBackStarted: ['TravelBackStopped', 'ArrivedOnDepot', 'WorkApprovedByCustomer'],
  TravelBackStopped: ['TravelBackStarted', 'ArrivedOnDepot', 'WorkApprovedByCustomer'],
  ArrivedOnDepot: ['WorkApprovedByCustomer'],
  Deferred: ['Accepted', 'Rejected'],
};

/** Where the work is timed by its statuses, going back to the arrival takes the running time away. */
export const flowOfTimedWork: Flow = {
  ...statusFlow,
  WorkStarted: ['WorkCompleted', 'WorkStopped', 'Deferred', 'ArrivedOnSite'],
};

/** The status changes that count as a step back. Clients take the names as they are: "Assigned", not "Accepted". */
export const revertFlow: Flow = {
  TravelStarted: ['Reset'],
  TravelStopped: ['Reset'],
  ArrivedOnSite: ['Reset'],
  WorkStarted: ['ArrivedOnSite'],
  WorkCompleted: ['WorkStarted'],
  Deferred: ['Assigned'],
};
