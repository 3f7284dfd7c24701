import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { Tmpl } from '../../core/Tmpl';
import { uniqueId } from '../../core/uniqueId';
import { translate } from '../../locale/translate';
import { Dropdown, type DropdownSettings } from '../dropdown/Dropdown';
import './FieldFilter.css';

interface FilterOperator {
  value?: string | number;
  text: string;
  selected?: boolean;
  disabled?: boolean;
  icon?: string;
}
export interface FieldFilterSettings {
  dataset: readonly FilterOperator[];
  /** The settings of the dropdown. With a `source` among them, the operators come from that. */
  dropdownOpts: Partial<DropdownSettings>;
  /** The markup of the label and the `select`, or an element that holds it, or that element's id. */
  template: string | JQuery;
  attributes?: AutomationAttributes;
}
/** The chosen operator: its place, its option and its record. */
export interface FilterType {
  idx: number;
  item: JQuery;
  data: unknown;
}

const SELECT_CLASSES = 'dropdown no-init field-filter-dropdown';
export const FIELDFILTER_DEFAULTS: FieldFilterSettings = {
  dataset: [],
  dropdownOpts: {},
  template:
    `<label>{{filterLabel}}</label><select class="${SELECT_CLASSES}">{{#dataset}}<option` +
    '{{#value}} value="{{value}}"{{/value}}{{#selected}} selected{{/selected}}' +
    '{{#disabled}} class="is-disabled" disabled{{/disabled}}{{#icon}} data-icon="{{icon}}"{{/icon}}' +
    '>{{text}}</option>{{/dataset}}</select>',
};
const EMPTY_TEMPLATE =
  '<label for="ffdropdown-empty" class="audible">{{filterLabel}}</label>' +
  `<select id="ffdropdown-empty" name="ffdropdown-empty" class="${SELECT_CLASSES}"></select>`;

/** The operators of a group, or the operator itself. */
const recordsOf = (entry: unknown): readonly unknown[] =>
  (entry as { options?: readonly unknown[] } | null)?.options ?? [entry];

function markupOf(template: string | JQuery): string {
  if (typeof template !== 'string') return template.html();
  return template.includes('<') ? template : (document.getElementById(template)?.innerHTML ?? '');
}

/** A small dropdown before an input, which says how the input's value is to be compared. */
@control('fieldfilter', FIELDFILTER_DEFAULTS, { restarts: true })
export class FieldFilter extends Control<FieldFilterSettings> {
  field = $();
  /** The `select` of the operators, and its dropdown. */
  ffdropdown = $();
  ddApi?: Dropdown;
  filtered?: FilterType;
  /** The value of the operator that was chosen before a new start. */
  private operator?: string;

  override build(): void {
    this.render();
    this.setFiltered();
  }

  /** The operators with the chosen one selected. */
  override present(): Partial<FieldFilterSettings> {
    const chosen = this.ddApi?.selectedOptions[0];
    this.operator = chosen?.value;
    const place = chosen ? (this.ddApi?.options.indexOf(chosen) ?? -1) : -1;
    return { dataset: this.settings.dataset.map((each, index) => ({ ...each, selected: index === place })) };
  }

  render(dataset = this.settings.dataset): void {
    const { element, settings } = this;
    if (!dataset || !settings.template) return;
    const operators = settings.dropdownOpts?.source ? [] : dataset;
    // As a text, the value 0 counts as present.
    const data = {
      filterLabel: translate('FieldFilter'),
      dataset: operators.map((each) => ({ ...each, value: each.value?.toString() })),
    };
    const markup =
      Tmpl.compile(markupOf(settings.template), data).trim() || Tmpl.compile(EMPTY_TEMPLATE, data);
    const added = this.own($('<div>').html(markup).children().insertBefore(element));

    if (!element.attr('id') && !element.attr('name'))
      this.setAttr(element, { id: uniqueId(element, 'fieldfilter-') });
    const id = `${element.attr('id') || element.attr('name')}-ff`;
    this.field = element.closest('.field, .field-short');
    this.ffdropdown = added
      .find('*')
      .addBack()
      .filter('.dropdown.field-filter-dropdown')
      .attr({ id, name: id });
    const label = this.ffdropdown.prev('label').addClass('audible').attr('for', id);
    this.buildDropdown(label.prev('label').text().trim());

    this.setClass(this.field, 'fieldfilter-wrapper');
    this.offsetList();
    this.mark(this.field);
    this.mark(this.field.find('label').not('.audible'), 'label');
    this.mark(this.field.find('select'), 'select');
  }
  private buildDropdown(fieldLabel: string): void {
    if (!this.ffdropdown.length) return;
    const given = this.settings.dropdownOpts ?? {};
    const dropdown = new Dropdown(this.ffdropdown, {
      ...given,
      cssClass: `${given.cssClass ?? ''} ffdropdown`.trim(),
      noSearch: true,
    });
    this.ddApi = this.own(dropdown);
    this.undo(() => Object.assign(this, { ddApi: undefined }));
    dropdown.icon.addClass('ffdropdown-icon');
    dropdown.labelText = fieldLabel;
    dropdown.setDisplayedValues();
    dropdown.callSource(); // the filter has a type before its list is ever opened
    this.chooseFirst();
  }
  /** Chooses the operator from before a new start, which a source may offer only later, or else the first one. */
  private chooseFirst(): void {
    const { ddApi, operator } = this;
    if (!ddApi) return;
    const former = ddApi.options.find(({ value }) => value === operator);
    if (former) this.operator = undefined;
    if (former || !ddApi.selectedOptions.length)
      ddApi.selectOption($<HTMLElement>(former ?? ddApi.options[0] ?? []), true);
  }

  /** Places the list. From right to left it begins at the input's far edge, which moves with the window. */
  private offsetList(): void {
    if (isRTL()) this.ddApi?.merge({ placementOpts: { x: this.element.outerWidth() } });
  }

  override handleEvents(): void {
    this.listen(this.ffdropdown, 'listopened', () => {
      const width = (this.element.outerWidth() ?? 0) + (this.field.hasClass('field-short') ? 42 : 52);
      this.ddApi?.listUl?.css({ width });
      this.offsetList();
      this.ddApi?.position();
    });
    this.listen(this.ffdropdown, 'requestend', () => {
      this.chooseFirst();
      this.setFiltered();
    });
    this.listen(this.ffdropdown, 'selected', () => void this.ask('filtered', this.getFilterType()));
  }

  getTriggerData(option: JQuery | HTMLElement): FilterType {
    const item = $(option);
    const idx = this.ffdropdown.find('option').index(item as JQuery<HTMLOptionElement>);
    const { dropdownOpts, dataset } = this.settings;
    const entries = dropdownOpts?.source && this.ddApi ? this.ddApi.dataset : dataset;
    return { idx, item, data: entries.flatMap(recordsOf)[idx] };
  }
  setFiltered(): this {
    if (this.ddApi) this.filtered = this.getTriggerData($<HTMLElement>(this.ddApi.selectedOptions));
    return this;
  }
  getFilterType(): FilterType | undefined {
    return this.setFiltered().filtered;
  }
  /** Chooses an operator by its place, its value or its text. */
  setFilterType(operator: number | string): void {
    const options = this.ddApi?.options ?? [];
    const option =
      typeof operator === 'number'
        ? options[operator]
        : (options.find((each) => each.getAttribute('value') === operator) ??
          options.find((each) => each.text === operator));
    if (!option || option.selected) return;
    option.selected = true;
    this.ddApi?.updated();
    this.ffdropdown.triggerHandler('change');
    this.ask('filtered', this.getFilterType());
  }

  readonly(): this {
    this.ddApi?.readonly();
    return this;
  }
  enable(): this {
    this.ddApi?.enable();
    return this;
  }
  disable(): this {
    this.ddApi?.disable();
    return this;
  }
  unbind(): this {
    return this.teardown();
  }
}
