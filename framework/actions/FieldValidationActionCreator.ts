import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { FieldError } from '../common/records/dialogs';

/** Keeps the summary of a form's wrong fields up to date. */
export const FieldValidationActionCreator = {
  // This app uses nothing of what follows.
  addFieldWithError: (error: FieldError): void => dispatch('ADD_FIELD_WITH_ERROR', error),
  removeFieldWithError: (columnName: string): void => dispatch('REMOVE_FIELD_WITH_ERROR', { columnName }),
  clearFieldsWithErrors: (): void => dispatch('CLEAR_FIELDS_WITH_ERRORS'),
};
