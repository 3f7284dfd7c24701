// A form with a field of each kind, and what somebody does there.
import $ from 'jquery';
import type { Chance } from '../../testing/seeded';
import type { Day, Fact } from './days';
import { FIELDS, markupOf, read, stopOf, write } from './fields';
import type { Person, Values } from './Person';

export const KINDS = Object.keys(FIELDS);
const TABS = `<div class="tab-container"><ul class="tab-list">
    <li class="tab"><a href="#one">One</a></li><li class="tab"><a href="#two">Two</a></li>
  </ul></div>`;
const PANELS = ['one', 'two'].map((id) => `<div id="${id}" class="tab-panel"></div>`).join('');

export const fieldOf = (kind: string): JQuery => $(`[name="${kind}"]`);
const placeOf = (kind: string): JQuery => $(`[data-kind="${kind}"]`);
/** Those that the open tab shows. */
export const visibleKinds = (): string[] => KINDS.filter((kind) => stopOf(placeOf(kind)).length);

/** Puts the fields into a form: one half on each of two tabs, or all below each other. */
export function addFields(form: JQuery, hasTabs = true): void {
  form.append(hasTabs ? `${TABS}<div class="tab-panel-container">${PANELS}</div>` : '<div id="one"></div>');
  for (const [index, kind] of KINDS.entries())
    form.find(hasTabs && index % 2 ? '#two' : '#one').append(markupOf(kind));
}
export function show(kind: string, value = ''): void {
  write(fieldOf(kind), value);
  fieldOf(kind).trigger('change');
}

export function stepsInForm(person: Person, { oneOf }: Chance, here: () => Values): Day['steps'] {
  const enter = async (kind?: string): Promise<void> => {
    if (kind) await person.enter(here(), kind, () => placeOf(kind));
    if (kind === 'site') here().part = ''; // each site has parts of its own
  };
  return [
    () => enter(oneOf(visibleKinds())),
    async () => {
      await person.goOnBy('{Tab}');
      await enter(KINDS.find((kind) => stopOf(placeOf(kind)).is(':focus')));
    },
    () => {
      const tab = oneOf($('.tab a').get());
      return tab && person.goOn(`the tab "${tab.textContent}"`, () => $(tab));
    },
  ];
}
/** What the fields show, beside what he believes. */
export const shownInForm = (record: Values): Fact[] =>
  KINDS.map((kind) => [`The field ${kind}`, read(fieldOf(kind)), record[kind]]);
