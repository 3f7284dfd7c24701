// The library as one file: what it exports is the page's `Vosk`. A control joins it by a line in `components.ts`.
import './page/listeners';
import './page/redrawnRows';
import './page/findComponents';
import './core/clipboard';
import './core/highlight';
import './core/timer';
import * as classes from './components';

export { base } from './core/base';
export { colorUtils as colors } from './core/colors';
export { debug, defer } from './core/debug';
export { Environment as env } from './core/Environment';
export { DOM } from './core/elements';
export { HideFocus } from './core/hidefocus/HideFocus';
export { numberUtils as number } from './core/numbers';
export { objectUtils as object } from './core/objects';
export { xssUtils as xss } from './core/sanitize';
export { smoothScrollTo } from './core/smoothScrollTo';
export { stringUtils as string } from './core/strings';
export { uniqueIdCount } from './core/uniqueId';
export { utils } from './core/utils';
export { version } from './core/version';
export { editors as Editors } from './datagrid/editors';
export { excel } from './datagrid/export/excel';
export { formatters as Formatters } from './datagrid/formatters';
export { groupBy as GroupBy } from './datagrid/rows/groupBy';
export { Locale } from './locale/Locale';
export { masks } from './masks/masks';
export { Place } from './motion/place/Place';
export { breakpoints } from './page/breakpoints';
export { Initialize } from './page/Initialize';
export { keyboard } from './page/keyboard';
export { longPress } from './page/LongPress';
export { modalManager } from './page/modalManager';
export { notificationManager } from './page/notificationManager';
export { RenderLoopItem, renderLoop } from './page/renderLoop';
export { getColorStyleSheet, personalization, setColors, setTheme } from './themes/personalize/Personalize';
export { theme } from './themes/theme';
export { Validation } from './validation/Validation';

/** The classes of the controls, for pages that make them with `new`. */
export const components = Object.freeze(Object.assign(Object.create(null) as object, classes));
