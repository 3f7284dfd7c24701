import { createMemoryHistory } from 'history';

/**
 * The way through the app's screens. The browser's own history stays out of it: the device's back button belongs to the
 * screens, which hear of it as the event "backbutton".
 */
export const RouterUtils = { history: createMemoryHistory() };
