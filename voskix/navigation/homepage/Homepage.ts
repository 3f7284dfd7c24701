/*
 * Places cards on a grid of equal cells and keeps that layout current. All of it runs through
 * `resize`, which settles the number of columns, measures the cards as blocks, empties the matrix
 * of cells and then gives the blocks their places one after another, marking the cells they take.
 * The first layout comes from `build`, and later ones follow changes of the page's size, the
 * application menu or the edit mode. `columns`, `blocks` and `rowsAndCols` are rewritten by each
 * layout, and `state` is derived from them.
 */
import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import { Control, control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { whenShown } from '../../core/whenShown';
import '../../page/breakpoints';
import '../cards/Cards.css';
import { initEdit } from './editing';
import * as packing from './packing';
import { removeHandles } from './resizing';
import {
  CARDS,
  HOMEPAGE_DEFAULTS,
  type HomepageSettings,
  REDUCTION_CLASSES,
  SMALL_MEASURES,
  WIDTH_CLASSES,
} from './settings';
import './Homepage.css';

export { HOMEPAGE_DEFAULTS, type HomepageSettings } from './settings';

export interface HomepageBlock extends packing.Size {
  elem: JQuery;
  text: string;
  /** The column and the row, once the card is placed. */
  x?: number;
  y?: number;
}
export interface HomepageState {
  rows: number;
  cols: number;
  containerHeight: number;
  matrix: packing.Matrix;
  blocks: HomepageBlock[];
  editing: boolean;
}

/**
 * The four numbers are the control points of a CSS `cubic-bezier` curve.
 */
const BLOCK_SLIDE = [0.09, 0.11, 0.24, 0.91];

/** A page of cards, packed into as many columns as fit. In edit mode the user removes, moves and resizes them. */
@control('homepage', HOMEPAGE_DEFAULTS, { selector: '.homepage', restarts: true })
export class Homepage extends Control<HomepageSettings> {
  columns = 1;
  rowsAndCols: packing.Matrix = [];
  blocks: HomepageBlock[] = [];
  editing: boolean | undefined;
  heroWidget = $();
  /** The line that shows where a dragged card will land. */
  guide = $();

  initEdit = initEdit;
  arrayIndexMove = arrayIndexMove;

  get state(): HomepageState {
    const { rowsAndCols: matrix, blocks, settings } = this;
    // A last row whose cells are all still true is not counted. Two counted rows of 100 pixels
    // with gutters of 20 give a height of 20 + 120 × 2 = 260.
    const rows = matrix.length - (matrix.at(-1)?.every(Boolean) ? 1 : 0);
    const containerHeight = settings.gutterSize + (settings.gutterSize + settings.widgetHeight) * rows;
    return { rows, cols: matrix[0]?.length ?? 0, containerHeight, matrix, blocks, editing: !!this.editing };
  }
  /** The cards that the layout places: those in a list of cards belong to that list. */
  get cards(): JQuery {
    return this.element.find(CARDS).not('.card-list .card');
  }

  override build(): void {
    // This must come first, because it may replace the measures that the styles and the layout
    // below are made from.
    this.setSmall();
    this.setColumns();
    this.initHeroWidget();
    this.setClass(this.element, 'homepage');
    this.setStyle(this.element, {
      '--homepage-cell-width': `${this.settings.widgetWidth}px`,
      '--homepage-cell-height': `${this.settings.widgetHeight}px`,
      '--homepage-gutter': `${this.settings.gutterSize}px`,
    });
    this.initEdit();
    this.resize(this, false);
    // A hidden page cannot be measured reliably, so the layout is repeated once it shows.
    whenShown(this, this.element, () => this.resize(this, false));
    this.setClass(this.element.parent(), 'homepage-background');
  }
  override handleEvents(): void {
    const resize = (): void => this.resize(this, this.settings.animate);
    // The namespace `.page` is what `detachEvents` uses to remove these listeners and no others.
    this.listen(document.body, 'resize.page', resize);
    this.listen($('.application-menu'), 'applicationmenuopen.page applicationmenuclose.page', resize);
  }
  detachEvents(): void {
    this.off('.page');
  }
  override teardown(): this {
    // Running animations jump to their end, so no card is left halfway.
    this.cards.stop(true, true);
    this.guide.remove();
    this.element.find('.card-remove').remove();
    removeHandles(this);
    return super.teardown();
  }

  setColumns(): void {
    const { columns } = this.settings;
    const written = Number.parseInt(this.element.attr('data-columns') ?? '', 10);
    // The attribute counts just when the setting equals the default, so a setting that differs
    // wins. An attribute that does not start with a number is ignored.
    this.columns = columns === HOMEPAGE_DEFAULTS.columns && !Number.isNaN(written) ? written : columns;
  }
  setSmall(): void {
    const { settings } = this;
    settings.useSmall ||= this.element.attr('data-use-small')?.toLowerCase() === 'true';
    if (!settings.useSmall) return;
    for (const [key, small] of SMALL_MEASURES)
      if (settings[key] === HOMEPAGE_DEFAULTS[key]) settings[key] = small;
  }
  initColumns(row = 0): void {
    this.rowsAndCols[row] = packing.freeRow(this.columns);
  }
  initHeroWidget(): void {
    // The search covers the whole document, not just this page: the first hero widget stays and
    // the others are removed.
    const all = $('.hero-widget');
    all.slice(1).remove();
    this.heroWidget = all.first();
  }
  initRowsAndCols(): void {
    this.rowsAndCols = [];
    this.initColumns();
  }
  setEdit(isEditing?: boolean): void {
    if (isEditing === undefined) return;
    this.editing = isEditing;
    this.initEdit();
    this.refresh(false);
  }

  /**
   * Finds a place without taking it; `fitBlock` has to follow before the next search. If nothing
   * fits, one new row is added and the block starts at its left, so the block must already be no
   * wider than the grid.
   */
  getAvailability(block: packing.Size): packing.Cell {
    const found = packing.firstFit(this.rowsAndCols, block);
    if (!found) this.initColumns(this.rowsAndCols.length);
    return found ?? { row: this.rowsAndCols.length - 1, col: 0 };
  }
  fitBlock(row: number, col: number, block: packing.Size): void {
    // The position is written onto the block itself, so it also shows up in `state`.
    Object.assign(block, { x: col, y: row });
    packing.occupy(this.rowsAndCols, { row, col }, block, this.columns);
  }
  setBlocks(): void {
    const rowHeight = this.settings.widgetHeight + this.settings.gutterSize;
    this.blocks = this.cards.get().map((card) => {
      const elem = $(card);
      const least = elem.hasClass('double-height') ? 2 : 1;
      // An automatic height is rounded up to whole rows: with rows of 120 pixels, a card of 130
      // needs two.
      const needed = elem.hasClass('auto-height') ? Math.ceil((elem.outerHeight() ?? 0) / rowHeight) : 0;
      // A card with none of the classes gives -1 + 2 = 1 column, and the first class in the list
      // gives 2. If a card has several, the one latest in the list wins.
      const w = WIDTH_CLASSES.findLastIndex((name) => elem.hasClass(name)) + 2;
      return { w, h: Math.max(least, needed), elem, text: elem.text() };
    });
    // From here on the order of the blocks can differ from the order of the cards in the document.
    packing.moveFullWidthForward(this.blocks, this.columns);
  }

  /** Lays the cards out. */
  resize(_homepage?: Homepage, animate = false): void {
    const { widgetWidth, widgetHeight, gutterSize } = this.settings;
    // The last layout left the fitted number in `columns`. Reading the wanted number again lets a
    // page that had been narrowed grow back.
    this.setColumns();
    const columns = packing.columnCount(
      this.element.outerWidth() ?? 0,
      widgetWidth,
      gutterSize,
      this.columns,
    );
    this.columns = columns;
    const width = packing.widthOfColumns(columns, widgetWidth, gutterSize);
    this.setStyle(this.element.children('.content'), { 'margin-left': `${-width / 2}px` });
    // The style sheet narrows the cards by this number, before those of automatic height are measured.
    this.setStyle(this.element, { '--homepage-columns': String(columns) });
    this.setBlocks();
    this.initRowsAndCols();

    for (const block of this.blocks) {
      for (const [index, mark] of REDUCTION_CLASSES.entries())
        this.setClass(block.elem, mark, block.w > columns && index + 1 === columns);
      block.w = Math.min(block.w, columns);
      const { row, col } = this.getAvailability(block);
      // From right to left the columns are mirrored: with three columns, a card of one in column 0
      // starts at 2 cells, or 240 pixels for cells of 100 and gutters of 20.
      const left = (widgetWidth + gutterSize) * (isRTL() ? columns - block.w - col : col);
      this.place(block.elem, left, (widgetHeight + gutterSize) * row, animate && !this.editing);
      this.fitBlock(row, col, block);
    }
    // The height depends on the filled matrix, so the state is read after the loop.
    const { state } = this;
    this.setStyle(this.element, { '--homepage-container-height': `${state.containerHeight}px` });
    this.ask('resize', columns, state);
  }
  applyCubicBezier(element: JQuery, curve?: readonly number[] | null): void {
    // Without a curve the transition is switched off, so that it does not slow down jQuery's own
    // steps or a direct placement.
    this.setStyle(element, { transition: curve ? `all 0.3s cubic-bezier(${curve.join(', ')})` : 'none' });
  }
  refresh(animate = this.settings.animate): void {
    this.after(0, () => this.resize(this, animate));
  }

  private place(card: JQuery, left: number, top: number, isAnimated: boolean): void {
    const { easing, timeout } = this.settings;
    const slides = isAnimated && easing === 'blockslide';
    // Stopping without jumping to the end lets a card that is still moving continue from where it
    // is.
    this.applyCubicBezier(card.stop(true), slides ? BLOCK_SLIDE : null);
    // "blockslide" is left to the CSS transition, so its position is set at once like an
    // unanimated one. An easing that jQuery does not know falls back to "swing".
    if (isAnimated && !slides) card.animate({ left, top }, timeout, easing in $.easing ? easing : 'swing');
    else this.setStyle(card, { left: `${left}px`, top: `${top}px` });
  }
}
