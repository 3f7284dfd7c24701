/*
 * Declares the names of the actions around the app's start, sign-in, user, texts, features, menus,
 * synchronisation, assignment selection and number settings. keySet receives a group's names once,
 * as string arguments, and ValueOf of the resulting constant's type gives the group's type, so a
 * name added to a list reaches the type without a second edit. Nothing here handles an action or
 * holds state; the index module exports these sets together with the others.
 */
import { keySet, type ValueOf } from '../constants/keySet';

export const ApplicationActionTypes = keySet(
  'APPLICATION_INITIALIZED',
  'FETCH_APPLICATION_TYPE_DONE',
  'FETCH_APPLICATION_TYPE_FAILED',
  'FETCH_APPLIATION_KEYHASH_DONE',
  'FETCH_APPLIATION_KEYHASH_FAILED',
);
/**
 * The type may bear the constant's name because TypeScript keeps values and types apart: one
 * import serves for both, as the constant in an expression and as the type in an annotation.
 */
export type ApplicationActionTypes = ValueOf<typeof ApplicationActionTypes>;

export const SigninActionTypes = keySet(
  'SIGNIN_DONE',
  'SIGNIN_FAILED',
  'SIGNOUT_DONE',
  'USER_NOT_SIGNED_IN_CONFIRMED',
  'SIGNIN_HAS_ALERT_MESSAGE',
  'QR_SCAN_ERROR',
  'SIGNIN_TOGGLE_LOADING',
  'SIGN_OUT_REQUIRED',
);
export type SigninActionTypes = ValueOf<typeof SigninActionTypes>;

/**
 * Only the single user's fetch has a name for its start as well; the list and the language have
 * just their outcomes.
 */
export const CRMUserActionTypes = keySet(
  'FETCH_CRM_USER',
  'FETCH_CRM_USER_DONE',
  'FETCH_CRM_USER_FAILED',
  'FETCH_CRM_USER_LIST_DONE',
  'FETCH_CRM_USER_LIST_FAILED',
  'FETCH_CRM_USER_LANGUAGE_DONE',
  'FETCH_CRM_USER_LANGUAGE_FAILED',
);
export type CRMUserActionTypes = ValueOf<typeof CRMUserActionTypes>;

export const StringTableActionTypes = keySet('FETCH_STRING_TABLE_DONE', 'FETCH_STRING_TABLE_FAILED');
export type StringTableActionTypes = ValueOf<typeof StringTableActionTypes>;

export const FeatureActionTypes = keySet('GET_FEATURE_LIST_SUCCESS', 'GET_FEATURE_LIST_FAILED');
export type FeatureActionTypes = ValueOf<typeof FeatureActionTypes>;

/**
 * Start and outcome names don't always come together: the combined GUV and FS fetch has outcomes
 * but no start, and the three shortcut changes have no outcomes.
 */
export const NavigationActionTypes = keySet(
  'FETCH_START_MENU',
  'FETCH_START_MENU_DONE',
  'FETCH_START_MENU_FAILED',
  'SELECTED_MENU_CHANGED',
  'FETCH_GUV_SETTINGS',
  'FETCH_GUV_SETTINGS_DONE',
  'FETCH_GUV_SETTINGS_FAILED',
  'FETCH_GUV_AND_FS_SETTINGS_DONE',
  'FETCH_GUV_AND_FS_SETTINGS_FAILED',
  'ADD_NEW_SHORTCUT_MENU',
  'EDIT_SHORTCUT_MENU',
  'DELETE_SHORTCUT_MENU',
);
export type NavigationActionTypes = ValueOf<typeof NavigationActionTypes>;

export const SyncPointActionTypes = keySet('SYNC_POINT_REACHED', 'SYNC_POINT_ENDED', 'SYNC_ONGOING');
export type SyncPointActionTypes = ValueOf<typeof SyncPointActionTypes>;

export const AssignmentSelectionActionTypes = keySet(
  'DATE_RANGE_CHANGED',
  'DOWNLOAD_SELECTED_ASSIGNMENTS',
  'DOWNLOAD_SELECTED_ASSIGNMENTS_DONE',
);
export type AssignmentSelectionActionTypes = ValueOf<typeof AssignmentSelectionActionTypes>;

export const IssueNumberSeriesActionTypes = keySet(
  'ISSUE_NUMBER_SETTINGS_FETCH_SUCCESS',
  'ISSUE_NUMBER_SETTINGS_FETCH_FAILED',
  'ISSUE_NUMBER_SERIES_FETCH_SUCCESS',
  'ISSUE_NUMBER_SERIES_FETCH_FAILED',
);
export type IssueNumberSeriesActionTypes = ValueOf<typeof IssueNumberSeriesActionTypes>;

/**
 * Success ends in SUCCESS here but in DONE in the sets for users and menus, so a name can't be
 * built from a common suffix.
 */
export const OpportunityNumberSettingsActionTypes = keySet(
  'OPPORTUNITY_NUMBER_SETTINGS_FETCH_SUCCESS',
  'OPPORTUNITY_NUMBER_SETTINGS_FETCH_FAILED',
  'OPPORTUNITY_NUMBER_SERIES_FETCH_SUCCESS',
  'OPPORTUNITY_NUMBER_SERIES_FETCH_FAILED',
  'OPPORTUNITY_NUMBER_SETTINGS_TOGGLED',
);
export type OpportunityNumberSettingsActionTypes = ValueOf<typeof OpportunityNumberSettingsActionTypes>;

export const NumberOfDecimalsActionTypes = keySet('FETCH_NUMBER_OF_DECIMALS_DONE');
export type NumberOfDecimalsActionTypes = ValueOf<typeof NumberOfDecimalsActionTypes>;
