import { resultOf } from 'tavrin-common/actions/announce';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import { getDisplayTextFromError } from 'tavrin-common/services/kabro/errorTexts';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { isServerThere } from './isServerThere';

const TOAST_MS = 3500;

/** The menu is there, the document server is not. Without a network that is no news. */
async function sayWithoutDocuments(error?: string): Promise<void> {
  if (error && (await isServerThere()))
    ToastActionCreator.displayToast(getDisplayTextFromError(error), TOAST_MS, 'warn');
}

/** Fetches the start menu. Rejects with the reason when there is no menu. */
export async function fetchStartMenu(): Promise<void> {
  const { settingsError } = resultOf(await NavigationActionCreator.fetchStartMenu(FORM_FACTOR));
  void sayWithoutDocuments(settingsError);
}
