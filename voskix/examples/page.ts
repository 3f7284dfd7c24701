// The page on which the library is tried: every control with its settings, in every theme, language and direction.
import $ from 'jquery';
import '../css/index.css';
import './page.css';
import '../page/listeners';
import '../page/findComponents';
import { controlOf } from '../core/Control';
import { Locale } from '../locale/english';
import { cultureNames } from '../locale/names';
import '../navigation/expandablearea/ExpandableArea';
import { setTheme } from '../themes/personalize/Personalize';
import { theme } from '../themes/theme';
import type { Example } from './Example';
import { field, type Values } from './settingsForm';
import { workbench } from './workbench';

Locale.culturesPath = `${import.meta.env.BASE_URL}cultures/`;

const files = import.meta.glob<Example>('../**/*.example.ts', { eager: true, import: 'default' });
/** By name, such as "ExpandableArea", which is also its address on the page. */
const examples = new Map(
  Object.entries(files).map(([file, example]) => [file.replace(/^.*\/|\.example\.ts$/g, ''), example]),
);
const titleOf = (name: string): string => name.replace(/(?<=[a-z])(?=[A-Z])/g, ' ');

// ---- What holds for the whole page. It stands in the address, so that a link shows the same.

interface Look {
  theme: string;
  culture: string;
  direction: string;
}
const look: Look = {
  theme: 'theme-new-light',
  culture: 'en-US',
  direction: '',
  ...Object.fromEntries(new URLSearchParams(location.search)),
};

export async function applyLook(change: Partial<Look> = {}): Promise<void> {
  Object.assign(look, change);
  history.replaceState(null, '', `?${new URLSearchParams({ ...look })}${location.hash}`);
  setTheme(look.theme);
  await Locale.set(look.culture);
  if (look.direction) document.documentElement.dir = look.direction;
  drawExample();
}

function languageName(name: string): string {
  const { nativeName } = Locale.cultures[name] ?? {};
  return nativeName ?? new Intl.DisplayNames([name], { type: 'language' }).of(name) ?? name;
}

function lookForm(): JQuery {
  const choice = (
    label: string,
    key: keyof Look,
    options: readonly (readonly [string, string])[],
  ): JQuery => {
    const select = $('<select>').append(options.map(([value, text]) => $('<option>', { value, text })));
    return field(
      label,
      select.val(look[key]).on('change', () => applyLook({ [key]: String(select.val()) })),
    );
  };
  const directions = [
    ['', 'Automatic'],
    ['ltr', 'Left to right'],
    ['rtl', 'Right to left'],
  ] as const;
  return $('<form class="look" aria-label="Page">').append(
    choice(
      'Theme',
      'theme',
      theme.themes().map(({ id, name }) => [id, name] as const),
    ),
    choice(
      'Culture',
      'culture',
      cultureNames.map((name) => [name, `${languageName(name)} (${name})`] as const),
    ),
    choice('Direction', 'direction', directions),
  );
}

// ---- The list of controls

function menu(): JQuery {
  const links = [...examples.keys()]
    .sort()
    .map((name) => $('<li>').append($('<a>', { href: `#${name}`, text: titleOf(name) })));
  const search = $('<input type="search">');
  search.on('input', () => {
    const words = String(search.val()).toLowerCase();
    for (const link of links) link.toggleClass('hidden', !link.text().toLowerCase().includes(words));
  });
  return $('<nav class="controls expandable-area" aria-label="Controls">').append(
    $('<div class="expandable-pane">').append(field('Find a control', search), $('<ul>').append(links)),
  );
}

// ---- What is chosen

let shown = '';
let given: Values = {};

function drawExample(): void {
  const [first = ''] = [...examples.keys()].sort();
  const asked = decodeURIComponent(location.hash.slice(1));
  const name = examples.has(asked) ? asked : first;
  const example = examples.get(name);
  if (!example) return;
  // Another look keeps the settings, another control begins with its own.
  if (name !== shown) given = { ...example.settings };
  shown = name;
  document.title = `${titleOf(name)} - voskix`;
  for (const link of $('.controls a')) {
    if (link.getAttribute('href') === `#${name}`) link.setAttribute('aria-current', 'page');
    else link.removeAttribute('aria-current');
  }
  $('main')
    .destroy()
    .empty()
    .append(
      $('<h1>', { text: titleOf(name) }),
      $('<p>').append($('<bdi>', { text: example.about })),
      workbench(example, given),
    );
  Locale.flipIconsHorizontally(document.documentElement.dir === 'rtl');
}

const trigger = $('<button type="button" class="btn-icon">').append(
  $.createIcon('menu'),
  '<span class="audible">Controls</span>',
);
$('body').append(
  $('<header class="header">').append(trigger, $('<p class="title" dir="ltr">').text('voskix'), lookForm()),
  $('<div class="page">').append(menu(), $('<main>')),
);
$('.controls').expandablearea({ trigger, animationSpeed: 150 });
$(window).on('hashchange', () => {
  controlOf($('.controls'), 'expandablearea')?.close(); // on a phone it covers the example
  drawExample();
});
void applyLook();
