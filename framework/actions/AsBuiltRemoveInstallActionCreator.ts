/*
 * Runs the as-built calls of the API and dispatches one action when a call succeeds and another
 * when it fails. A selection reaches the store whether or not its defaults could be read, and only
 * a successful save clears it again. Failures come back to the caller as an outcome as well, so a
 * caller can await a save without catching anything.
 */
import { AsBuiltRemoveInstallAPI } from '../api/AsBuiltRemoveInstallAPI';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { logText } from '../common/device/logText';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { EntityMap, EntityUpload } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import { AsBuiltRemoveInstallStore, type AsBuiltSelection } from '../stores/AsBuiltRemoveInstallStore';
import { announce } from './announce';
import { announceFact } from './announceFact';

const SOURCE = 'AsBuiltRemoveInstallActionCreator';

/**
 * The result is the entity map that the caller handed in, not an answer from the server. Without a
 * map it is undefined.
 */
const saveEntityDone = (entityMap?: EntityMap): void =>
  dispatch('SAVE_MULTIPLE_ENTITY_DONE', { result: entityMap });
const saveEntityFailed = (error: unknown): void => dispatch('SAVE_MULTIPLE_ENTITY_FAILED', { error });

export const AsBuiltRemoveInstallActionCreator = {
  // `mode` is passed on to the API unchanged. The failure action carries no error.
  fetchAsBuiltUpdTransType: (mode?: ReadMode) =>
    announceFact(
      'asBuiltTypes',
      () => AsBuiltRemoveInstallAPI.fetchAsBuiltUpdTransType(mode),
      (types) => dispatch('FETCH_AS_BUILT_UPDTRANSTYPE_DONE', types),
      () => dispatch('FETCH_AS_BUILT_UPDTRANSTYPE_FAILED'),
    ),

  // Changes nothing in the selection. The failure action has no data, so its listeners learn that
  // the list could not be fetched, but not why.
  fetchAsBuiltListItemsForInstall: (selection: AsBuiltSelection) =>
    announce(
      `${SOURCE} - Error fetching AsBuiltItemsForInstall:`,
      () => AsBuiltRemoveInstallAPI.fetchAsBuiltListItemsForInstall(selection),
      (items) => {
        LoggerUtils.debug(`[${SOURCE}] AsBuiltItemsForInstall list: ${logText(items)}`);
        dispatch('FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE', items);
      },
      () => dispatch('FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED'),
    ),

  // This app uses nothing of what follows.

  /** Selects a position, with its default values if they can be read: the outcome tells only of those. */
  setRemoveInstallComponent: (selection: AsBuiltSelection) =>
    announce(
      `${SOURCE} - Failed to fetch warehouse/equipment:`,
      () =>
        AsBuiltRemoveInstallAPI.fetchDefaultValues(String(selection.asBuiltStructure.MainEquipmentID ?? '')),
      (defaults) => dispatch('SET_AS_BUILT_REMOVE_INSTALL', { ...selection, ...defaults }),
      () => dispatch('SET_AS_BUILT_REMOVE_INSTALL', selection),
    ),

  /** Saves the form's record. The selection stays until that is done, so that a failed save can be tried again. */
  saveAsBuiltRemoveInstall: (change: EntityUpload) =>
    announce(
      `${SOURCE} - Failed to save AsBuiltRemoveInstall:`,
      () => AsBuiltRemoveInstallAPI.saveAsBuiltRemoveInstall(change),
      () => {
        // Clearing comes before the announcement, so that whoever hears SAVE_MULTIPLE_ENTITY_DONE
        // and reads the store already finds null. It stands in the success callback because a
        // failed save must leave the selection alone.
        AsBuiltRemoveInstallStore.clearAsBuiltStructure();
        saveEntityDone(change.entityMap);
      },
      saveEntityFailed,
    ),
  saveEntityDone,
  saveEntityFailed,
};
