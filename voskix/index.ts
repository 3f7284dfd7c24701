// The library as one file: what it exports is the page's `Vosk`.
import './page/listeners';
import './page/findComponents';
import './core/clipboard';
import './core/highlight';
import './core/timer';
import './motion/arrange/Arrange';
import { Tmpl } from './core/Tmpl';
import { MaskInput } from './masks/maskinput/MaskInput';
import { Drag } from './motion/drag/Drag';
import { VirtualScroll } from './motion/virtualscroll/VirtualScroll';
import { ExpandableArea } from './navigation/expandablearea/ExpandableArea';
import { Icon } from './overlays/icon/Icon';
import './overlays/notificationbadge/NotificationBadge';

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

export const version = '4.85.0';

/** The classes of the controls, for pages that make them with `new`. */
export const components = Object.freeze(
  Object.assign(Object.create(null) as object, {
    Drag,
    ExpandableArea,
    Icon,
    MaskInput,
    Tmpl,
    VirtualScroll,
  }),
);
