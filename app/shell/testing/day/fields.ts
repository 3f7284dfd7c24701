// The fields of an open form: what stands in them, and the ways in which a technician changes them.
import { forms } from 'tavrin-server/data/forms';
import type { Day } from './Day';
import type { Page } from './Page';

const FIELDS = ['input:not([type=search], [type=file])', 'textarea', '[role=combobox]'];
export const TYPED = 'input:not([type=checkbox]), textarea';

/** The fields that can be changed. */
export const fieldsIn = (page: Page, within = '.record-form'): HTMLInputElement[] =>
  page
    .all(FIELDS.map((kind) => `${within} ${kind}`).join())
    .filter((field) => page.isReady(field)) as HTMLInputElement[];
/** The fields into which a text is typed. */
export const typedFieldsIn = (page: Page, within?: string): HTMLInputElement[] =>
  fieldsIn(page, within).filter((field) => field.matches(TYPED));
export const isNumber = (field: HTMLInputElement): boolean => field.classList.contains('is-number');

/** In a row the label says which column a field stands for. */
const COLUMNS_OF_ROWS: Readonly<Record<string, string>> = {
  Used: 'ServiceLine.UsedQty',
  Quantity: 'ServiceLine.UsedQty',
  'Price per unit in EUR': 'ServiceLine.SalesPrice',
  'Reading now': 'EquipmentMeter.LastMeterReadingValue',
  Result: 'ServiceAssignmentElementValue.ReportedValue',
  'Voltage at the isolator (5 V at most)': 'ServiceAssignmentElementValue.ReportedValue',
};
const rowOf = (field: Element): string | null | undefined =>
  field.closest('[data-row]')?.getAttribute('data-row');
const labelOf = (field: Element): string =>
  (field.getAttribute('aria-label') ?? (field as HTMLInputElement).labels?.[0]?.textContent ?? '').split(
    ',',
  )[0] ?? '';
export const columnOf = (field: Element): string =>
  field.getAttribute('name') || (COLUMNS_OF_ROWS[labelOf(field)] ?? labelOf(field));
/** Names a field among those of its screen. */
export const keyOf = (field: Element): string => [rowOf(field), columnOf(field)].filter(Boolean).join(' ');

const definitions = forms.flatMap(({ groups }) =>
  groups.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields)),
);
/** The columns that the definition of a field names. */
export const namedColumnsOf = (column: string): string[] =>
  definitions
    .filter(({ name }) => name === column)
    .flatMap(({ attributes }) => {
      const rules = decodeURIComponent(String(attributes.userdefineddata ?? ''));
      const [, table = ''] = /"SetTbl":"(\w+)"/.exec(rules) ?? [];
      const [, written = ''] = /"SetVal":(\[.*?\]|".*?")/.exec(rules) ?? [];
      const names = written.match(/[\w.]+/g) ?? [];
      return names.map((name) => (name.includes('.') ? name : `${table}.${name}`));
    });

/** Picks another option than the chosen one, or another day. False: there is none. */
export async function pickAnother({ page, dice, device }: Day, field: HTMLInputElement): Promise<boolean> {
  field.click();
  await page.idle();
  if (field.matches('[type=checkbox]')) return true;
  await device.advance(500); // a list of rows is read first
  if (page.named('button', 'OK') && page.front !== page.body) {
    const days = page.all('button[aria-pressed=false]').filter((day) => /^\d+$/.test(page.text(day)));
    (dice.pick(days) as HTMLElement).click();
    await device.advance();
    if (page.isReady(page.named('button', 'OK') as Element)) await page.press('OK');
    else await page.press('Cancel');
    return true;
  }
  const others = page
    .all('[role=option]')
    .filter((option) => page.text(option) && option.getAttribute('aria-selected') !== 'true');
  if (others.length) (dice.pick(others) as HTMLElement).click();
  else await page.escape();
  await device.advance(500);
  return others.length > 0;
}
