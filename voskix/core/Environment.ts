import { isRTL } from './direction';

type System = readonly [name: string, title: string, pattern: RegExp];

// The first that matches counts: browsers and systems also name those that they descend from.
const BROWSERS: readonly System[] = [
  ['edge', 'Microsoft Edge', /Edg(?:e|A|iOS)?\/([\d.]+)/],
  ['firefox', 'Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['chrome', 'Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['safari', 'Safari', /Version\/([\d.]+).*Safari\//],
];
const SYSTEMS: readonly System[] = [
  ['android', 'Android', /Android ?([\d.]*)/],
  ['ios', 'iOS', /(?:iPhone|iPad|iPod).*? OS ([\d_]+)/],
  ['windows', 'Windows', /Windows NT ([\d.]+)/],
  ['mac', 'macOS', /Mac OS X ([\d_.]+)/],
  ['linux', 'Linux', /Linux()/],
];

export interface Environment {
  readonly browser: {
    readonly name: string;
    readonly version: string;
    isIE11(): boolean;
    isEdge(): boolean;
    isSafari(): boolean;
    isFirefox(): boolean;
  };
  readonly os: { readonly name: string };
  readonly features: { touch: boolean; resizeObserver: boolean };
  readonly devicespecs: {
    readonly isMobile: boolean;
    readonly os: string;
    readonly currentOSVersion: string;
    readonly currentBrowser: string;
    readonly browserVersion: string;
    readonly browserVersionName: string;
  };
  readonly rtl: boolean;
}

/** Reads the browser, the system and the kind of device from a user-agent text. */
export function readEnvironment(agent: string, maxTouchPoints = 0): Omit<Environment, 'features' | 'rtl'> {
  const find = (table: readonly System[]) => {
    for (const [name, title, pattern] of table) {
      const match = pattern.exec(agent);
      if (match) return { name, title, version: (match[1] ?? '').replaceAll('_', '.') };
    }
    return { name: '', title: '', version: '' };
  };
  const browser = find(BROWSERS);
  let os = find(SYSTEMS);
  // An iPad calls itself a Mac; no Mac has a touch screen.
  if (os.name === 'mac' && maxTouchPoints > 1) os = { name: 'ios', title: 'iOS', version: '' };
  return {
    browser: {
      name: browser.name,
      version: browser.version,
      isIE11: () => false,
      isEdge: () => browser.name === 'edge',
      isSafari: () => browser.name === 'safari',
      isFirefox: () => browser.name === 'firefox',
    },
    os: { name: os.name },
    devicespecs: {
      isMobile: ['android', 'ios'].includes(os.name),
      os: `${os.title} ${os.version}`.trim(),
      currentOSVersion: os.version,
      currentBrowser: browser.title,
      browserVersion: browser.version,
      browserVersionName: `${browser.title} ${browser.version}`.trim(),
    },
  };
}

const agent = globalThis.navigator as Navigator | undefined;
const root = globalThis.document?.documentElement as HTMLElement | undefined;

/** The browser, the device and the direction of the page. */
export const Environment: Environment = {
  ...readEnvironment(agent?.userAgent ?? '', agent?.maxTouchPoints),
  features: {
    // A finger is the main pointer. A laptop whose screen also takes touch is still used by mouse.
    touch: globalThis.matchMedia?.('(pointer: coarse)').matches ?? false,
    resizeObserver: 'ResizeObserver' in globalThis,
  },
  get rtl() {
    return isRTL();
  },
};

if (Environment.browser.name) root?.classList.add(`is-${Environment.browser.name}`);
