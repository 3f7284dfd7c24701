/*
 * Forwards what happens on the detail screen, one call for each event, keeping no state and
 * returning nothing. Most calls dispatch an action, while some notices about lists call an emit
 * method of `DetailStore` directly. Nothing here waits for the work that follows, so a caller
 * learns of its end only from elsewhere.
 */
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { DetailStore } from '../stores/DetailStore';

/** Turns the buttons and questions of the detail screen into actions. */
export const DetailActionCreator = {
  // Buttons
  saveAsCache: (): void => dispatch('SAVE_AS_CACHE'),
  // Carries no data, so whoever handles the action must already hold the record to be saved.
  saveAndSubmit: (): void => dispatch('SAVE_AND_SUBMIT'),
  showViewDocumentDialog: (): void => dispatch('SHOW_VIEW_DOCUMENT_DIALOG'),
  onEntityChange: (): void => dispatch('ENTITY_CHANGED'),
  onEmptyMessageRefresh: (): void => dispatch('ON_EMPTY_MESSAGE_REFRESH'),
  onDetailRefresh: (): void => dispatch('ON_DETAIL_REFRESH'),
  /** Says that the as-built form was cancelled. With true, the as-built tree opens again when the form has closed. */
  onAsBuiltRemoveInstallCancel: (isReturning: boolean): void =>
    dispatch('ON_AS_BUILT_REMOVE_INSTALL_CANCEL', isReturning),

  // Questions
  setValuesAndProceed: (): void => dispatch('SET_VALUES_AND_PROCEED'),
  // The other answer to the question that `setValuesAndProceed` answers. Neither carries the
  // values, so the asker has to keep them until one of the two arrives.
  discardValuesAndNotProceed: (): void => dispatch('DISCARD_VALUES_AND_NOT_PROCEED'),

  // Lists in the form
  onInspectionListDisplayed: (filterGroupId: string): void =>
    dispatch('INSPECTION_LIST_DISPLAYED', { filterGroupId }),
  // Goes straight to `DetailStore` without an action, so a store that listens only to the
  // dispatcher does not notice the removal, though it does notice the display above.
  onInspectionListRemoved: (): void => DetailStore.emitInspectionListRemoved(),
  onMaterialListDisplayed: (): void => DetailStore.emitMaterialListDisplayed(),
  onMaterialListRemoved: (): void => DetailStore.emitMaterialListRemoved(),
  // This list is the other way round from materials: its display is dispatched, and only its
  // removal is emitted by the store.
  onEquipmentMeterListDisplayed: (): void => dispatch('EQUIPMENT_METER_LIST_DISPLAYED'),
  onEquipmentMeterListRemoved: (): void => DetailStore.emitEquipmentMeterListRemoved(),

  // Time reports
  setIsSavingReportTime: (isSaving: boolean): void => dispatch('SET_IS_SAVING_REPORT_TIME', isSaving),

  // This app uses nothing of what follows.
  goBackToList: (): void => dispatch('GO_BACK_TO_LIST'),
  // The signature data is itself the payload, not wrapped in an object as `equipmentTag` is below.
  // Listeners depend on that shape.
  showSignatureDialog: (signatureData: unknown): void => dispatch('SHOW_SIGNATURE_DIALOG', signatureData),

  // Deleting and going back have separate pairs of actions, so that hiding one question does not
  // hide the other.
  onDeleteConfirmationDisplay: (): void => dispatch('DELETE_DIALOG_DISPLAY'),
  onDeleteConfirmationHide: (): void => dispatch('DELETE_DIALOG_HIDE'),
  onBackConfirmationDisplay: (): void => dispatch('CONFIRMATION_DIALOG_DISPLAY'),
  onBackConfirmationHide: (): void => dispatch('CONFIRMATION_DIALOG_HIDE'),
  validateEquipmentTag: (equipmentTag: string): void => dispatch('VALIDATE_EQUIPMENT_TAG', { equipmentTag }),
  displayEquipmentTagValidation: (): void => dispatch('DISPLAY_EQUIPMENT_TAG_VALIDATION'),
  validateItemNotExistAndStillProceed: (): void => dispatch('ITEM_NOT_EXIST_STILL_PROCEED'),
  onEditInspectionList: (): void => dispatch('EDIT_INSPECTION_LIST'),
  saveInspectionList: (): void => dispatch('SAVE_INSPECTION_LIST'),

  setCurretAgendatStatusToWorkState: (): void => dispatch('CURRENT_AGENDA_START_WORK'),
  // Sends both flags in one action, whereas `setIsSavingReportTime` sends a bare boolean under
  // another name. A listener for one does not hear the other.
  setAndProcessSavingReportTime: (
    isSavingReportTime: boolean,
    isWoStatusCorrectFromReportedTime: boolean,
  ): void =>
    dispatch('SET_AND_PROCESS_SAVING_REPORT_TIME', { isSavingReportTime, isWoStatusCorrectFromReportedTime }),
  // Only gives the signal to continue. The report itself is not passed along.
  submitTimeReport: (): void => dispatch('CONTINUE_REPORT_TIME'),
};
