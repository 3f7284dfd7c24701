export type ApplicationId = 'VOKL' | 'HUX';

/** Which application of the framework runs; written by `ApplicationStore`. */
export const application: { id: ApplicationId; formFactor: string } = { id: 'VOKL', formFactor: '2' };

/**
 * How this application and the customer-relations app that shares the framework differ. What only the second column
 * has never runs here.
 */
const DIFFERENCES = {
  // Forms
  /** The screen says whether a form is edited; here only a new record begins so, and the tabs are locked meanwhile. */
  editsAsScreenSays: [false, true],
  choosesTabs: [false, true],
  opensFirstSection: [false, true],
  /** Triggers also fill fields that have a value. */
  overwritesByTriggers: [false, true],
  /** All dates with a time follow each other, not only those of an opportunity. */
  pairsAllDates: [false, true],
  /** A text beside an error code makes the code mandatory. */
  linksErrorCodes: [true, false],
  checksStoredNumbers: [true, false],
  tellsNotebookRights: [false, true],
  readsAccountTerms: [false, true],
  hasSafetyCheckApart: [true, false],

  // Lists
  /** A row carries its values by column name. */
  hasNamedCells: [false, true],
  translatesEquipmentStatus: [true, false],
  uploadsOnRefresh: [true, false],

  // Menu, calendar and settings
  hasShortcuts: [true, false],
  hasOfflineSwitch: [true, false],
  confirmsSyncStatus: [true, false],
  greetsAboveCalendar: [true, false],
  choosesDownloads: [false, true],
  hasLocalizationSettings: [false, true],

  // Downloads and servers
  downloadsAccounts: [false, true],
  /** Child lists are shown without sub-filters and pages. */
  showsChildListsWhole: [true, false],
  hasClientIdInSecret: [false, true],
} as const satisfies Record<string, readonly [here: boolean, there: boolean]>;

/** Whether the application that runs has this way of its own. */
export const appDoes = (way: keyof typeof DIFFERENCES): boolean =>
  DIFFERENCES[way][application.id === 'VOKL' ? 0 : 1];
