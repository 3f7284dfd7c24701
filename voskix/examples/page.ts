// The page on which the library is tried: every control with its settings, in every theme, language and direction.
import '@fontsource/roboto/400.css';
import '@fontsource/roboto/500.css';
import '@fontsource/roboto/700.css';
import $ from 'jquery';
import '../css/index.css';
import './page.css';
import '../page/listeners';
import '../page/redrawnRows';
import '../page/findComponents';
import { controlOf } from '../core/Control';
import { Locale } from '../locale/english';
import { cultureNames } from '../locale/names';
import '../navigation/expandablearea/ExpandableArea';
import { setTheme } from '../themes/personalize/Personalize';
import { theme } from '../themes/theme';
import { catalogue } from './catalogue';
import { controlList, markShown, titleOf } from './controlList';
import { SAMPLE_DATA } from './Example';
import { field, type Values } from './settingsForm';
import { settingsOf } from './stage';
import { workbench } from './workbench';

Locale.culturesPath = `${import.meta.env.BASE_URL}cultures/`;

// ---- The look of the whole page. It stands in the address, so that a link shows the same.

interface Look {
  theme: string;
  culture: string;
  direction: string;
}
/**
 * The address overrides the defaults key by key: with `?culture=he-IL` the culture changes, while
 * theme and direction stay as written here.
 */
const look: Look = {
  theme: 'theme-new-light',
  culture: 'en-US',
  direction: '',
  ...Object.fromEntries(new URLSearchParams(location.search)),
};

/**
 * Merges the change into the shared `look`, then applies all of it and draws the example again.
 * Callers pass only what differs.
 */
export async function applyLook(change: Partial<Look> = {}): Promise<void> {
  Object.assign(look, change);
  // Replacing the entry leaves the browser's history as long as it was and fires no `hashchange`,
  // so the example is not drawn twice. The hash is appended because it names the example.
  history.replaceState(null, '', `?${new URLSearchParams({ ...look })}${location.hash}`);
  setTheme(look.theme);
  await Locale.set(look.culture);
  // Comes after the awaited culture, so that a direction chosen by hand has the last word. With
  // "Automatic" this is skipped and the culture's direction stands.
  if (look.direction) document.documentElement.dir = look.direction;
  await drawExample();
}

/**
 * Takes the name from the culture's data if that is loaded, else asks the browser for the
 * language's name in that language, and at last shows the code itself.
 */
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
    // The select begins with the value in `look` and reports a change under its own key alone, so
    // the three choices do not overwrite each other.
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
  return $('<form class="demo-look" aria-label="Page">').append(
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

// ---- The chosen example

const main = $('<main class="demo-main">');
const controls = controlList();
/**
 * These three belong together: the example drawn last, the settings it was drawn with, and the
 * function that ends it. `drawExample` alone changes them.
 */
let shownName = '';
let given: Values = {};
let endShown = (): void => {};

/**
 * A hash that names no example leaves the shown one in place. Before anything has been shown, it
 * leads to "Styles".
 */
function chosenName(): string {
  const asked = decodeURIComponent(location.hash.slice(1));
  return catalogue.has(asked) ? asked : shownName || 'Styles';
}

/** Loads and draws the example that the address names. One that fails says so, and the page goes on. */
async function drawExample(): Promise<void> {
  const name = chosenName();
  // A failed load becomes a value here instead of an exception, so that the old example is ended
  // and the title set before the failure is shown.
  const [loaded] = await Promise.allSettled([catalogue.get(name)?.()]);
  // The hash may have changed during the load. The call for the newer hash draws then, and this
  // one leaves without having touched the page.
  if (name !== chosenName()) return;

  document.title = `${titleOf(name)} - voskix`;
  markShown(controls, name);
  try {
    // The old example ends while its elements are still in the page. Should that throw, the
    // `finally` part still clears the page and forgets the function, so it is not run a second
    // time.
    endShown();
  } finally {
    endShown = () => {};
    main.empty().append($('<h1>', { text: titleOf(name) }));
  }
  try {
    if (loaded.status === 'rejected') throw loaded.reason;
    const example = loaded.value;
    if (!example) return;
    // Another look keeps the settings, another control begins with its own.
    if (name !== shownName) given = settingsOf(example, SAMPLE_DATA);
    // Set before the drawing, so an example that breaks while being drawn counts as shown and
    // keeps its settings when only the look changes.
    shownName = name;
    main.append($('<p>').append($('<bdi>', { text: example.about })));
    endShown = workbench(main, example, given);
  } catch (error) {
    main.append($('<p class="error-message" role="alert">').text(`This example is broken: ${error}`));
    console.error(error);
  }
  Locale.flipIconsHorizontally(Locale.isRTL());
}

const trigger = $('<button type="button" class="btn-icon">').append(
  $.createIcon('menu'),
  '<span class="audible">Controls</span>',
);
$('body').append(
  $('<header class="header demo-header">').append(
    trigger,
    $('<p class="title" dir="ltr">').text('voskix'),
    lookForm(),
  ),
  $('<div class="demo-page">').append(controls, main),
);
controls.expandablearea({ trigger, animationSpeed: 150 });
$(window).on('hashchange', () => {
  // A link inside an example, such as a tab's, names no example.
  if (!catalogue.has(decodeURIComponent(location.hash.slice(1)))) return;
  controlOf(controls, 'expandablearea')?.close(); // on a phone it covers the example
  scrollTo(0, 0);
  void drawExample();
});
// The first call brings no change: it applies the look from the address and draws the example that
// the hash names.
void applyLook();
