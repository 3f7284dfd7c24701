import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { zelk } from 'tavrin-common/core/zelk';
import { getDisplayTextFromError } from 'tavrin-common/services/kabro/errorTexts';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';

export const FORM_FACTOR = '2';
const TOAST_MS = 3500;

/** The menu is there, the document server is not. Without a network that is no news. */
function sayWithoutDocuments(error?: string): void {
  if (error && zelk.isOnline())
    ToastActionCreator.displayToast(getDisplayTextFromError(error), TOAST_MS, 'warn');
}

/** Rejects with the reason when there is no menu. */
export async function fetchStartMenu(): Promise<void> {
  let failure: string | undefined;
  const end = listen(NavigationStore, {
    START_MENU_DATA_FAILED: (error: string) => {
      failure = error;
    },
    START_MENU_DATA_RECEIVED: sayWithoutDocuments,
  });
  await NavigationActionCreator.fetchStartMenu(FORM_FACTOR);
  end();
  if (failure !== undefined) throw new Error(failure);
}
