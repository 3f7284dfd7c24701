import { RouterUtils } from 'tavrin-common/common/device/RouterUtils';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { readDetailPath } from './detailRoute';

const { history } = RouterUtils;
let lastLocation: string | undefined;

/** The way from screen to screen. */
export const RouterAPI = {
  history,
  /** The path from which the last step forward was taken. */
  get lastLocation(): string | undefined {
    return lastLocation;
  },

  transitionTo(path: string): void {
    lastLocation = history.location.pathname;
    history.push(path);
  },
  backToPreviousPath: (): void => history.back(),

  /** Goes back and forgets what was kept of the form that is left. */
  goBackFromDetail(): void {
    const left = readDetailPath(history.location.pathname);
    history.back();
    if (!left) return;
    // The assignment itself: the agenda opens it again as it was left.
    if (left.rowLink?.includes('ServiceAssignment') && DialogLocalStorage.countDialogsInStack() === 1) return;
    const dialogId = DialogLocalStorage.popDialogIdStack();
    if (dialogId) DialogLocalStorage.clearStorage(dialogId);
    // A new record was opened without parameters of its own.
    if (left.primaryKey) ParamLocalStorage.popParamsStackTop();
  },

  // This app uses nothing of what follows.
  forwardToNextPath: (): void => history.forward(),
  goToSpecifiedPage: (steps: number): void => history.go(steps),
  replacePath: (path: string): void => history.replace(path),
};
