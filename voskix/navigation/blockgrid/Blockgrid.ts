import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { type AutomationAttributes, addAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { warnAboutDeprecation } from '../../core/deprecation';
import type { Given } from '../../core/settings';
import '../pager/Pager';
import type { Pager, PagerSettings } from '../pager/Pager';
import './Blockgrid.css';

export interface Block {
  readonly title?: string;
  readonly subtitle?: string;
  /** The address of the picture. */
  readonly image?: string;
  /** What the picture shows, where the title does not say it. */
  readonly imageAlt?: string;
}
export interface BlockgridSettings {
  /** The records, held by reference: `updated` shows what has changed in the list. */
  dataset: readonly Block[];
  selectable: false | 'single' | 'multiple';
  paging: boolean;
  withImage: boolean;
  pagerSettings: Partial<PagerSettings>;
  attributes: AutomationAttributes;
  /** @deprecated Use `pagesize` of `pagerSettings`. */
  pagesize?: number;
  /** @deprecated Use `pagesizes` of `pagerSettings`. */
  pagesizes?: readonly number[];
}
export const BLOCKGRID_DEFAULTS: BlockgridSettings = {
  dataset: [],
  selectable: false,
  paging: false,
  withImage: true,
  pagerSettings: { pagesize: 25, pagesizes: [10, 25, 50, 75], showFirstButton: false, showLastButton: false },
  attributes: null,
};

/**
 * Records as a grid of blocks. A selectable block is the label of a real radio button or check box. "selected" and
 * "deselected" carry `{ data, selectedRows }`: the record that changed, and all selected ones.
 */
@control('blockgrid', BLOCKGRID_DEFAULTS, { selector: '.blockgrid' })
export class Blockgrid extends Control<BlockgridSettings> {
  pagerAPI: Pager | undefined;
  /** The selected records of all pages, in the order of their selection. */
  selectedRows: Block[] = [];
  private list = $();
  private shown: readonly Block[] = [];

  override settle(settings: BlockgridSettings, _given: Given<BlockgridSettings>): BlockgridSettings {
    return this.handleLegacySettings(settings);
  }
  /** Moves the page sizes from the top level into `pagerSettings`. */
  handleLegacySettings({ pagesize, pagesizes, ...settings }: BlockgridSettings): BlockgridSettings {
    for (const [name, value] of Object.entries({ pagesize, pagesizes })) {
      if (value === undefined) continue;
      warnAboutDeprecation(`\`pagerSettings.${name}\` setting`, `\`${name}\` setting`);
      settings.pagerSettings = { ...settings.pagerSettings, [name]: value };
    }
    return settings;
  }

  override get isInUse(): boolean {
    return this.element.has(':focus, .is-open').length > 0;
  }
  /** The page that the user has turned to, and its size. */
  override present(given?: Given<BlockgridSettings>): Partial<BlockgridSettings> {
    const isOther = [given?.dataset, given?.pagesize, given?.pagesizes].some((each) => each !== undefined);
    if (!this.pagerAPI || isOther) return {};
    const { activePage, pagesize } = this.pagerAPI.state;
    // The page may have taken records out of its list.
    const last = Math.max(1, Math.ceil(this.settings.dataset.length / pagesize));
    return {
      pagerSettings: { ...this.settings.pagerSettings, activePage: Math.min(activePage, last), pagesize },
    };
  }
  override build(): void {
    const { dataset, selectable, paging, pagerSettings } = this.settings;
    const kept = selectable ? this.selectedRows.filter((record) => dataset.includes(record)) : [];
    this.selectedRows = selectable === 'single' ? kept.slice(-1) : kept;
    this.setClass(this.element, 'blockgrid');
    this.mark(this.element);
    this.list = this.own($('<ul class="blockgrid-blocks">').appendTo(this.element));
    this.pagerAPI = paging ? this.childControl(this.list, 'pager', { ...pagerSettings, dataset }) : undefined;
    this.render();
  }
  override handleEvents(): void {
    this.listen(this.list, 'page pagesizechange', () => this.render());
    this.listen(this.list, 'change', 'input', ({ currentTarget }) => {
      const record = this.shown[$(currentTarget).closest('li').index()];
      if (record) this.select(record, currentTarget.matches(':checked'));
    });
  }

  /** Draws the blocks of the active page. */
  render(): void {
    const { dataset } = this.settings;
    const { activePage = 1, pagesize = dataset.length } = this.pagerAPI?.state ?? {};
    const start = (activePage - 1) * pagesize;
    const records = dataset.slice(start, start + pagesize);
    // The pager also reports its first page, a moment after it was drawn.
    const isDrawn =
      records.length === this.list.children().length && records.every((each, at) => each === this.shown[at]);
    if (isDrawn) return;
    this.shown = records;
    this.list.empty().append(records.map((record, index) => this.drawBlock(record, start + index)));
    this.showSelection();
  }

  /** Selects a record of any page, or deselects it. */
  select(record: Block, isOn = true): void {
    const { selectable } = this.settings;
    if (!selectable || this.selectedRows.includes(record) === isOn) return;
    const others = selectable === 'single' ? [] : this.selectedRows.filter((each) => each !== record);
    this.selectedRows = isOn ? [...others, record] : others;
    this.showSelection();
    this.ask(isOn ? 'selected' : 'deselected', { data: record, selectedRows: this.selectedRows });
  }

  private drawBlock({ title = '', subtitle, image, imageAlt = '' }: Block, index: number): JQuery {
    const { selectable, withImage, attributes } = this.settings;
    const block = $(selectable ? '<label class="block is-selectable">' : '<div class="block">');
    const src = withImage && safeUrl(image);
    if (src) block.append($('<img loading="lazy">').attr({ alt: imageAlt, src }));
    if (selectable)
      block.append(
        $('<input class="checkbox">').attr({
          type: selectable === 'single' ? 'radio' : 'checkbox',
          name: this.uid,
        }),
      );
    block.append($('<span class="block-title">').text(title));
    if (subtitle) block.append($('<span class="block-subtitle">').text(subtitle));
    addAttributes(block, this, attributes, `block-${index}`);
    return $('<li>').append(block);
  }
  private showSelection(): void {
    const blocks = this.list.find('.block');
    for (const [index, record] of this.shown.entries()) {
      const isOn = this.selectedRows.includes(record);
      blocks.eq(index).toggleClass('is-selected', isOn).children('input').prop('checked', isOn);
    }
  }
}
