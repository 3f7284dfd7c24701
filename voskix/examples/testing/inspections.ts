// What is looked at while an example is shown: accessibility, width, texts, icons and the console.
import axe from 'axe-core';
import { theme } from '../../themes/theme';
import { patch } from './patch';

const iconLists = import.meta.glob<object>('../../**/icons.json', { eager: true, import: 'default' });
const ICONS = new Set(['logo', ...Object.values(iconLists).flatMap(Object.keys)]);

/** Rules about a whole page, which one example is not. */
const PAGE_RULES = ['region', 'bypass', 'skip-link'];

async function violations(options: axe.RunOptions): Promise<string[]> {
  const found = await axe.run(document.body, { resultTypes: ['violations'], preload: false, ...options });
  return found.violations.flatMap(({ id, nodes }) =>
    nodes.map((node) => `axe, ${id}: ${node.target} ${node.failureSummary?.replace(/\s+/g, ' ')}`),
  );
}

/** Describes what axe finds: by all its rules in the first theme, and by that of contrast in the others. */
export async function accessibilityFaults(): Promise<string[]> {
  const rules = Object.fromEntries(PAGE_RULES.map((id) => [id, { enabled: false }]));
  const faults = await violations({ rules });
  const root = document.documentElement;
  const classes = root.className;
  for (const { id } of theme.themes().filter((each) => each.id !== 'theme-new-light')) {
    root.className = `${classes.replace(/\btheme-\S+/g, '')} ${id}`;
    for (const each of document.getAnimations()) if (each instanceof CSSTransition) each.finish();
    faults.push(...(await violations({ runOnly: ['color-contrast'] })).map((fault) => `${id}, ${fault}`));
  }
  root.className = classes;
  return faults;
}

/** Describes the icons that no `icons.json` has, and the keys that no `messages.json` has, which show as "[Key]". */
export function missingIconsAndTexts(): string[] {
  const icons = [...document.querySelectorAll('use')]
    .map((use) => /#icon-(.*)/.exec(use.getAttribute('href') ?? '')?.[1])
    .filter((name) => name !== undefined && !ICONS.has(name));
  const keys = document.body.innerHTML.match(/\[[A-Z][A-Za-z]+\]/g) ?? [];
  return [...icons.map((name) => `no icon "${name}"`), ...keys.map((key) => `no text for ${key}`)];
}

/** Says so if the page has become wider than its window. What is wide must scroll inside its control. */
export function sidewaysOverflow(): string[] {
  const { scrollWidth, clientWidth } = document.documentElement;
  return scrollWidth > clientWidth ? [`the page scrolls sideways by ${scrollWidth - clientWidth} px`] : [];
}

/** Reports all that reaches the console, uncaught errors included; the result ends that. */
export function watchConsole(report: (fault: string) => void): () => void {
  const restores = (['debug', 'log', 'info', 'warn', 'error'] as const).map((level) =>
    patch(
      console,
      level,
      () =>
        (...said: unknown[]) =>
          report(`console.${level}: ${said.join(' ')}`),
    ),
  );
  const ended = new AbortController();
  const uncaught = (event: Event, error: unknown): void => {
    event.preventDefault();
    report(`uncaught: ${error instanceof Error ? error.stack : error}`);
  };
  window.addEventListener('error', (event) => uncaught(event, event.error ?? event.message), ended);
  window.addEventListener('unhandledrejection', (event) => uncaught(event, event.reason), ended);
  return () => {
    ended.abort();
    for (const restore of restores) restore();
  };
}
