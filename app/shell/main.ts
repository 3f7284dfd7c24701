import '@fontsource/roboto/400.css';
import '@fontsource/roboto/500.css';
import '@fontsource/roboto/700.css';
import 'voskix/css/index.css';
import './main.css';
import { onWaitingForOtherWindow, startPlatform } from 'platform/start';
import { showLoadFailure } from './loadFailure';

// The databases take longest: they open while the rest of the app is still on its way.
const otherWindow = new Promise<void>((resolve) => onWaitingForOtherWindow(resolve));
startPlatform().catch(() => undefined); // the app asks again, and says what is the matter

import('./app').then(({ startApp }) => startApp(otherWindow)).catch(showLoadFailure);
