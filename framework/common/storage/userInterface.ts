import { dispatch } from '../dispatch/CommonDispatcher';
import { storedText } from './LocalStore';

const choice = storedText('KEY_USE_MODERN_UI');

/** "true" or "false": the modern look; null when the user has not chosen. */
export const getUiSetting = choice.get;

export function enableModernUi(isModern: boolean): void {
  choice.set(String(isModern));
  dispatch('USE_MODERN_UI_CHANGED', isModern);
}
