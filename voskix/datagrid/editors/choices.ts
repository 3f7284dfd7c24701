// The editors that offer a list: of options, or of colours.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { stripTags } from '../../core/sanitize';
import { ColorPicker } from '../../fields/colorpicker/ColorPicker';
import { Dropdown } from '../../fields/dropdown/Dropdown';
import { MultiSelect } from '../../fields/multiselect/MultiSelect';
import { fieldValue, optionKey } from '../columns/column';
import { keyOf } from '../editing/Edit';
import { shownText } from '../formatters/markup';
import { FieldEditor } from './FieldEditor';

/** The value of an option, of the type that the column gave it. */
function typedValue(option: HTMLOptionElement): unknown {
  if (option.dataset.type === 'number') return Number(option.value);
  return option.dataset.type === 'boolean' ? option.value === 'true' : option.value;
}

/** Selects values that are not offered, or not yet or no longer. The cell keeps them until others are chosen. */
function keepValue(select: HTMLSelectElement, value: unknown): void {
  for (const each of [value].flat()) {
    const text = String(each);
    const kept = [...select.options].find((option) => option.value === text) ?? new Option(text, text);
    Object.assign(kept, { className: 'hidden', selected: true });
    kept.dataset.type = typeof each;
    select.add(kept);
  }
}

/** Opens an editor's list. It comes up under the pointer, so the row is no longer the one pointed at. */
function openList({ input, grid, row }: FieldEditor): void {
  input.trigger('openlist');
  grid.dataRowNode(row).removeClass('is-hover-row');
}

export class DropdownEditor extends FieldEditor {
  static override readonly kind: string = 'dropdown';
  /** The value that `val` was given last. */
  declare datasetValue: unknown;
  declare dropdown: Dropdown | undefined;
  /** The column has preselected an option for a row that holds nothing. */
  declare isProposal: boolean | undefined;

  init(): void {
    const { column, container } = this;
    this.useValue = true;
    if (!column.inlineEditor) this.add($('<label class="audible">').text(this.label));
    this.input = column.inlineEditor ? container.find('select') : this.add(this.drawSelect());
    if (column.inlineEditor) {
      for (const [at, option] of this.input.find('option').get().entries())
        option.dataset.type = typeof column.options?.[at]?.value;
      this.dropdown = controlOf(this.input, 'dropdown');
    } else {
      const cssClass = String(this.options.cssClass ?? '');
      if (!cssClass.includes('is-editing')) this.options.cssClass = `${cssClass} is-editing`;
      this.dropdown = this.start();
      if (this.dropdown) this.dropdown.settings.sourceArguments = this.cellArguments;
    }
    this.listen(this.input, 'listclosed', (_event, reason?: string) => this.end(reason));
    // Enter opens the list, unless it has chosen by a typed word.
    this.listen(this.dropdown?.pseudoElem ?? $(), 'keydown', (event) => {
      if (keyOf(event) === 'Enter' && !this.dropdown?.isOpen()) this.end();
    });
  }
  protected start(): Dropdown | undefined {
    // The source's own option takes the place of the cell's value, unless another has been chosen meanwhile.
    this.listen(this.input, 'requestend', () => {
      if (this.matches(this.read(), this.datasetValue)) this.val(this.datasetValue);
    });
    return this.own(new Dropdown(this.input, this.options));
  }

  private drawSelect(): JQuery {
    const options = (this.column.options ?? []).map(({ value, label, id, selected }) => {
      const option = $<HTMLElement>(document.createElement('option')).text(
        shownText(String(label ?? value ?? '')),
      );
      if (selected || this.matches(value, fieldValue(this.item, this.column.field))) {
        option.attr('selected', '');
        this.originalValue = typeof value === 'string' ? optionKey(value, this.column) : value;
      }
      return option.attr({
        id: id ?? null,
        value: value === undefined ? null : String(value ?? ''),
        'data-type': typeof value,
      });
    });
    return $('<select>')
      .addClass(this.name)
      .prop('multiple', this.name === 'multiselect')
      .append(options);
  }
  /** Whether an option stands for a value, or for one of a list. The options of a source have no types. */
  private matches(own: unknown, value: unknown): boolean {
    return [value].flat().some((each) => optionKey(each, this.column) === optionKey(own, this.column));
  }

  override write(value: unknown): void {
    const [select] = this.input;
    this.datasetValue = value;
    if (!(select instanceof HTMLSelectElement)) return;
    const options = [...select.options].filter((option) => !option.classList.contains('hidden'));
    const matching = options.filter((option) => this.matches(option.value, value));
    const proposed = options.filter((_option, at) => this.column.options?.[at]?.selected);
    this.isProposal = value === '' && !matching.length && proposed.length > 0;
    // Left to itself, a select would take its first option for a value that it does not know.
    select.selectedIndex = -1;
    for (const option of this.isProposal ? proposed : matching) option.selected = true;
    const missing = [value]
      .flat()
      .filter((each) => !matching.some((option) => this.matches(option.value, each)));
    if (!this.isProposal && value !== '') keepValue(select, missing);
    if (this.dropdown && value !== '') this.dropdown.hasChosen = true;
    this.dropdown?.setDisplayedValues();
  }
  override read(): unknown {
    const values = this.input
      .find('option')
      .get()
      .filter(({ selected }) => selected)
      .map(typedValue);
    return values.length > 1 ? values : (values[0] ?? '');
  }
  override snapshot(): string | undefined {
    return this.isProposal ? undefined : super.snapshot();
  }
  override focus(): void {
    const { dropdown } = this;
    if (this.isByClick || this.asksForPopup) openList(this);
    else dropdown?.pseudoElem[0]?.focus();
    const search = dropdown?.searchInput?.[0];
    if (!this.grid.settings.selectOnEdit && search instanceof HTMLInputElement)
      search.setSelectionRange(search.value.length, search.value.length);
  }

  private end(reason?: string): void {
    const { grid } = this;
    this.commit();
    if (reason !== 'click') this.focusCell();
    if (reason !== 'tab') return;
    // The Tab key is still on its way up from the list, and would take the focus out of the grid.
    grid.listen(document, 'keydown.tabbed', (event) => {
      grid.off('.tabbed');
      if (!grid.settings.actionableMode || grid.setNextActiveCell(event)) event.preventDefault();
    });
    grid.after(0, () => grid.off('.tabbed'));
  }
}

export class MultiSelectEditor extends DropdownEditor {
  static override readonly kind = 'multiselect';

  protected override start(): Dropdown | undefined {
    // The formatter draws a list only with this option.
    this.options.multiple ??= true;
    return this.own(new MultiSelect(this.input, this.options)).dropdown;
  }
}

export class ColorpickerEditor extends FieldEditor {
  static override readonly kind = 'colorpicker';
  declare picker: ColorPicker;

  init(): void {
    const id = `colorpicker-${this.cell}`;
    this.useValue = true;
    this.input = this.addField('colorpicker')
      .attr({ id, name: id, type: 'text' })
      .val(stripTags(String(this.originalValue ?? '')));
    this.picker = this.own(new ColorPicker(this.input, this.options));
    this.listen(this.input, 'listclosed', () => {
      this.commit();
      this.focusCell();
    });
  }
  override write(value: unknown): void {
    if (value) this.picker.setColor(stripTags(String(value)));
  }
  override focus(): void {
    super.focus();
    openList(this);
  }
}
