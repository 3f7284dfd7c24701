import { DetailStore } from '../stores/DetailStore';

export const ServiceErrorReportActionCreator = {
  // This app uses nothing of what follows.

  /** Drops what was typed into the service report and is not saved. A report that was saved before stays. */
  cancelEditServiceErrorReport(): void {
    DetailStore.clearDeltaEntityValueMap();
    DetailStore.clearFieldErrors();
    DetailStore.setIsEditMode(false);
  },
};
