/*
 * Decides which entries the "more" menu offers, in which order, and which of them are greyed or
 * badged. The type of the selected start menu entry picks a builder from a table; the builder gets
 * the scene, made of the header's actions and facts with the look and the network state. Builders
 * put false in place of an entry that doesn't fit, and the exported function filters those out.
 * Nothing is kept between calls, so the caller asks again when the scene changes.
 */
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { OfflineSyncStatus } from 'tavrin-common/common/utils/OfflineSyncStatus';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { Look } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { text } from 'tavrin-common/ui/kit/text';

/** What the header that opens the menu can do; the menu offers what fits its screen. */
export interface MoreActions {
  /**
   * Without it the refresh entry is greyed. The other entries don't check their action: they are
   * listed even if it is absent.
   */
  onRefresh?: () => void;
  onResendEventsWithSyncErrors?: () => void;
  onGroupBy?: () => void;
  onToggleAssignmentSelection?: () => void;
  onCreateAssignment?: () => void;
  onCreateWorkOrder?: () => void;
  onCreateWorkRequest?: () => void;
  onTableSwitch?: () => void;
  onUploadAll?: () => void;
  /** Says that the data is just being synchronised. */
  onSyncNotify?: () => void;
}
export interface MoreFacts {
  /** A queue has stopped on an error. */
  hasErrorBadge?: boolean;
  /** How the base data stands. */
  syncStatus?: string;
  /** The transaction manager shows what the server has processed, not what waits on the device. */
  isTransactionHistory?: boolean;
  /**
   * Shown only with the feature CachedTransactionsCount, and only on the history side.
   */
  cachedTransactionsCount?: number | string;
}
export interface MoreEntry {
  name: string;
  text: string;
  /** Says when to take it. */
  hint?: string;
  /**
   * May be absent; a click on the entry then just closes the menu.
   */
  run?: () => void;
  /** Greyed. */
  isOff?: boolean;
  /** Asks for attention: a number of things, or a sign. */
  badge?: number | string;
  /** A dot before the text says that changes wait. */
  hasMarker?: boolean;
}
type Scene = MoreActions & MoreFacts & { look: Look; isOnline: boolean };

/**
 * During a synchronisation the entry is greyed, but its action becomes onSyncNotify, so a click
 * explains instead of starting a second refresh. Without onRefresh there is no action at all, not
 * even the notice.
 */
const refresh = ({ onRefresh, onSyncNotify, syncStatus }: Scene): MoreEntry => {
  const isSyncing = syncStatus === OfflineSyncStatus.ongoing;
  return {
    name: 'option-refresh',
    text: text('Button_Refresh', 'Refresh'),
    run: onRefresh && (isSyncing ? onSyncNotify : onRefresh),
    isOff: !onRefresh || isSyncing,
  };
};

const RESEND = 'Resend transactions';
function resend({ onResendEventsWithSyncErrors, hasErrorBadge }: Scene): MoreEntry {
  // The default covers only what text() itself treats as missing; the check below also replaces a
  // found text that is blank or a NULL string, so the entry keeps a readable label.
  const found = text('Label_ResendTransaction', RESEND);
  return {
    name: 'option-resend',
    text: StringUtils.isNullOrEmptyOrNULLString(found) ? RESEND : found,
    run: onResendEventsWithSyncErrors,
    badge: hasErrorBadge ? '!' : undefined,
  };
}

/**
 * In the classic look, offline and with RemoveCreateOperation enabled, this gives refresh,
 * group-by, a greyed download-offline, create-order, create-request and resend; the place of
 * create-assign holds false.
 */
function agenda(scene: Scene): (MoreEntry | false)[] {
  const isClassic = scene.look === 'classic';
  return [
    refresh(scene),
    isClassic && { name: 'option-group-by', text: text('Button_Sort', 'Sort'), run: scene.onGroupBy },
    isClassic && {
      name: 'option-download-offline',
      text: text('Label_SelectAssignmentForOffline', 'Select assignments for offline use'),
      hint: text('Label_DownloadJobsHint', 'To open them without a network'),
      run: scene.onToggleAssignmentSelection,
      isOff: !scene.isOnline,
    },
    !IsFeatureEnabled('RemoveCreateOperation') && {
      name: 'option-create-assign',
      text: text('Button_CreateNewAssignment', 'New operation'),
      hint: text('Label_NewOperationHint', 'More work on an open order'),
      run: scene.onCreateAssignment,
    },
    {
      name: 'option-create-order',
      text: text('Button_AddNewWorkOrder', 'New work order'),
      hint: text('Label_NewWorkOrderHint', 'You work on it yourself'),
      run: scene.onCreateWorkOrder,
    },
    {
      name: 'option-create-request',
      text: text('Button_AddNewWorkRequest', 'New work request'),
      hint: text('Label_NewWorkRequestHint', 'The office may give it to a colleague'),
      run: scene.onCreateWorkRequest,
    },
    resend(scene),
  ];
}

function transactions(scene: Scene): (MoreEntry | false)[] {
  // Offline only the refresh is left, whichever table is shown.
  if (!scene.isOnline) return [refresh(scene)];
  const canEditWaiting = IsFeatureEnabled('AllowTechEditCacheInTransactionManager');
  const counts = IsFeatureEnabled('CachedTransactionsCount');
  // Either feature is enough to change the wording; only AllowTechEditCacheInTransactionManager
  // also brings the upload entry.
  const waiting =
    canEditWaiting || counts
      ? text('Label_UnsubmittedTransactions', 'Unsubmitted transactions')
      : text('Label_CachedTransactions', 'Cached transactions');
  // One entry switches both ways under the same name; its text names the table it leads to, not
  // the one shown.
  const tableSwitch = { name: 'option-transaction-history', run: scene.onTableSwitch };
  if (scene.isTransactionHistory) {
    // A count of 3 gives the badge 3 and the marker. A count of 0, an absent count or a disabled
    // feature gives undefined, and so neither of them.
    const badge = (counts && scene.cachedTransactionsCount) || undefined;
    return [refresh(scene), { ...tableSwitch, text: waiting, badge, hasMarker: badge !== undefined }];
  }
  // Uploading and resending are offered only here, where the waiting transactions are shown, not
  // in the history.
  return [
    refresh(scene),
    { ...tableSwitch, text: text('Label_ProcessedTransactions', 'Processed transactions') },
    canEditWaiting && {
      name: 'option-upload-all',
      text: text('Label_UploadAll', 'Upload All'),
      run: scene.onUploadAll,
    },
    resend(scene),
  ];
}

/** The entries for the type of the selected entry of the start menu. */
const MENUS: Readonly<Record<string, (scene: Scene) => (MoreEntry | false)[]>> = {
  calendarfilter: agenda,
  transactionmanager: transactions,
  filter: (scene) => [refresh(scene)],
  basedata: (scene) => [refresh(scene)],
};

/**
 * A type that MENUS doesn't hold, or none at all, gives an empty list. The order of the builder is
 * kept.
 */
export const moreEntries = (menuType: string | undefined, scene: Scene): MoreEntry[] =>
  (MENUS[menuType ?? '']?.(scene) ?? []).filter((entry) => entry !== false);
