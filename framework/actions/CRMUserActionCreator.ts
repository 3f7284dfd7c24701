/*
 * Reads a user's picture, the list of users and the user's language, and dispatches the answer or
 * the error of each read as an action.
 */
import { CRMUserAPI } from '../api/CRMUserAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { CrmUserService } from '../services/CrmUserService';
import { announce } from './announce';

/**
 * The picture's action repeats `primaryKey`, so that a listener can tell whose picture has come.
 * `Object(image)` turns null or undefined into an empty object, so `data` is an object even when
 * there is no picture.
 */
export const CRMUserActionCreator = {
  /** The user's picture. */
  getCRMUserImage: (primaryKey: string) =>
    announce(
      'CRMUserActionCreator - getCRMUserImage',
      () => CrmUserService.getCrmUserImage(primaryKey),
      (image) => dispatch('FETCH_CRM_USER_DONE', { primaryKey, data: Object(image) }),
      (error) => dispatch('FETCH_CRM_USER_FAILED', { error }),
    ),
  /** Everyone, from the base data. */
  getCRMUserList: () =>
    announce(
      'CRMUserActionCreator - getCRMUserList',
      CRMUserAPI.getCRMUserList,
      (users) => dispatch('FETCH_CRM_USER_LIST_DONE', users),
      (error) => dispatch('FETCH_CRM_USER_LIST_FAILED', { error }),
    ),

  // This app uses nothing of what follows.
  getUserLanguage: () =>
    announce(
      'CRMUserActionCreator - getUserLanguage',
      CRMUserAPI.getUserLanguage,
      (language) => dispatch('FETCH_CRM_USER_LANGUAGE_DONE', language),
      (error) => dispatch('FETCH_CRM_USER_LANGUAGE_FAILED', { error }),
    ),
};
