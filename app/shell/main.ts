import '@fontsource/roboto/400.css';
import '@fontsource/roboto/500.css';
import '@fontsource/roboto/700.css';
import 'voskix/css/index.css';
import './main.css';
import { onWaitingForOtherWindow, startPlatform } from 'platform/start';
import { showLoadFailure } from './loadFailure';
import { hasKeptDay } from './prefetch/hasKeptDay';

// The databases take longest: they open while the rest of the app is still on its way.
const otherWindow = new Promise<void>((resolve) => onWaitingForOtherWindow(resolve));
startPlatform(['core', 'cache']).catch(() => undefined); // the app asks again, and says what is the matter

import('./app').then(({ startApp }) => startApp(otherWindow)).catch(showLoadFailure);
// Whoever goes straight to work needs these next. If they fail to come, they are asked for again when they are shown.
if (hasKeptDay()) import('./firstScreens').catch(() => undefined);
