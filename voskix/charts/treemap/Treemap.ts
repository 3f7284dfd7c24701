/*
 * Lays out a nested record as rectangles and draws one element for each leaf. `build` settles the
 * colours first, because drawing reads them from the settings, then passes the dataset through the
 * d3 layout to `drawLeaves`. The sum of the leaf values is kept as the base of the percentages in
 * labels, descriptions and tooltips. An update tears the drawing down and builds it anew; no cell
 * is changed in place.
 */
import { sum } from 'd3-array';
import { type HierarchyRectangularNode, hierarchy, treemap } from 'd3-hierarchy';
import { scaleOrdinal } from 'd3-scale';
import $ from 'jquery';
import { addAttributes, attributeValues } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { colorUtils } from '../../core/colors';
import type { Given } from '../../core/settings';
import '../../lists/emptymessage/EmptyMessage';
import { asText } from '../../core/escape';
import { hexOf } from '../../themes/hexOf';
import { followPage } from '../followPage';
import { watchMarks } from '../marks';
import { paletteColor } from '../services/colors';
import { amountOf, numberFormat, shareOf } from '../services/numbers';
import { boldFirst } from '../services/swatches';
import { appendTooltip, pageBox, pointTooltip, removeTooltip } from '../services/tooltip';
import { TREEMAP_DEFAULTS, type TreemapNode, type TreemapSettings } from './settings';
import '../Chart.css';
import './Treemap.css';

export { TREEMAP_DEFAULTS, type TreemapSettings };

/**
 * Joins each name to its steps: azure10, azure09 and so on, 28 entries in all. The order counts,
 * since groups take colours from the front.
 */
const BUILT_IN_COLORS = Object.entries({
  azure: '10 09 08 07 06 04 03 02',
  amethyst: '10 09 08 07 06 05 04 04 03 02',
  turquoise: '10 09 08 07 06 05 04 04 03 02',
}).flatMap(([name, steps]) => steps.split(' ').map((step) => name + step));

/**
 * A title takes `height` from the cells and lifts them by `overlap`: the default top margin of 20
 * becomes an offset of 1.
 */
const TITLE = { height: 35, overlap: 19 };
/** The height of a map whose host's parent has too little of its own. */
const UNKNOWN_HEIGHT = 320;
/** A cell up to this size has no room for its words. */
const SMALL_CELL = { width: 60, height: 50 };

type Leaf = HierarchyRectangularNode<TreemapNode>;
/**
 * One pixel of each side is left as the gap to the next cell: from x0 = 10 to x1 = 60 the width is
 * 49. Zero is the floor for cells thinner than the gap.
 */
const sizeOf = ({ x0, x1, y0, y1 }: Leaf) => ({
  width: Math.max(0, x1 - x0 - 1),
  height: Math.max(0, y1 - y0 - 1),
});

/** The leaves of a hierarchy as rectangles, sized by value and coloured by group. It fills its host's parent. */
@control('treemap', TREEMAP_DEFAULTS)
export class Treemap extends Control<TreemapSettings> {
  /**
   * True while `settings.colors` holds the palette filled in by `setupColors` and not colours that
   * were given.
   */
  useBuiltInColors = false;
  /** The element that holds the cells. */
  root: JQuery | undefined;
  total = 0;
  /** The host's width at the last drawing. */
  width = 0;

  /**
   * A given dataset replaces the settled one whole, so nothing of an earlier record is mixed into
   * it.
   */
  override settle(settings: TreemapSettings, { dataset }: Given<TreemapSettings>): TreemapSettings {
    return dataset ? { ...settings, dataset } : settings;
  }
  /**
   * `updated` calls the base `init` directly, so a redraw does not pass through this 'rendered'
   * event.
   */
  override init(): this {
    super.init();
    this.raise('rendered');
    return this;
  }
  override updated(given?: Given<TreemapSettings>): this {
    // This must come before the build, or `setupColors` would write the palette over the colours
    // just given.
    if (given?.colors) this.useBuiltInColors = false;
    this.merge(given);
    this.teardown().element.empty();
    return super.init();
  }
  override build(): this {
    this.setupColors();
    this.updateData(this.settings.dataset);
    this.width = this.element[0]?.clientWidth ?? 0;
    return this;
  }
  override handleEvents(): this {
    followPage(this);
    return this;
  }
  /**
   * A change of height alone redraws nothing. A width of 0 is noted but not drawn, so a host that
   * goes from 400 to 0 and back to 400 is redrawn when it returns.
   */
  handleResize(): void {
    const width = this.element[0]?.clientWidth ?? 0;
    if (width === this.width) return;
    this.width = width;
    if (width) this.updated();
  }
  override destroy(): void {
    super.destroy();
    this.element.empty();
    removeTooltip();
  }

  /**
   * An empty list counts as no colours. Once the palette is in use it is looked up again at each
   * build, not kept from the last one.
   */
  setupColors(): void {
    if (this.settings.colors?.length && !this.useBuiltInColors) return;
    this.settings.colors = BUILT_IN_COLORS.map(paletteColor);
    this.useBuiltInColors = true;
  }

  updateData(record: TreemapSettings['dataset']): void {
    const { element: host, settings } = this;
    if (!record || Array.isArray(record)) {
      this.childControl(host, 'emptymessage', settings.emptyMessage);
      return;
    }
    // A copy, because the title lowers `margin.top` below. On the settings' own object each redraw
    // would move the map up by another 19.
    const margin = { ...settings.margin };
    const width = Math.max(0, (host.parent().width() ?? 0) - margin.left - margin.right);
    const room = host.parent().height() ?? 0;
    // With the default margins the limit is 20 + 20 + 35 = 75: a parent 75 high gets the height of
    // 320, one of 76 keeps its own.
    const hasRoom = room > margin.top + margin.bottom + TITLE.height;
    let height = (hasRoom ? room : UNKNOWN_HEIGHT) - margin.top - margin.bottom;
    this.setAttr(host, attributeValues(record, settings.attributes));
    if (settings.showTitle && record.name) {
      const title = $('<div class="chart-treemap-title">').text(record.name).appendTo(host);
      this.own(title).css({ paddingLeft: margin.left, paddingRight: margin.right });
      height -= TITLE.height;
      margin.top -= TITLE.overlap;
    }
    // Negative values count as zero. `sum` also adds each node's value to all its ancestors, which
    // is what the layout divides the area by.
    const tree = hierarchy(record).sum(({ value }) => Math.max(0, amountOf(value)));
    const leaves = treemap<TreemapNode>()
      .size([width, Math.max(0, height)])(tree)
      .leaves();
    // Summed over the leaves and not read from the root, whose value would include amounts set on
    // the groups themselves.
    this.total = sum(leaves, ({ value }) => value);

    this.setClass(host, 'chart-treemap');
    // The cells' coordinates start at this element's corner. In a parent 400 high with default
    // margins and a title, the cells get 400 - 40 - 35 = 325 and the root 325 + 1 + 20 = 346.
    this.root = this.own($('<div>').appendTo(host)).css({
      position: 'relative',
      width: width + margin.left + margin.right,
      height: height + margin.top + margin.bottom,
      left: margin.left,
      top: margin.top,
    });
    appendTooltip();
    this.drawLeaves(leaves);
  }

  private drawLeaves(leaves: readonly Leaf[]): void {
    const { colors, showLabel, labelFormatter, attributes } = this.settings;
    // Hands out colours in the order in which group names first occur, and starts over when the
    // list ends. Groups of the same name share a colour.
    const colorOf = scaleOrdinal<string, string>(colors ?? []);
    const format = numberFormat(labelFormatter);
    const percentOf = (leaf: Leaf): string => format(shareOf(leaf.value ?? 0, this.total));
    // The mark handlers receive just an element; this leads back to its leaf.
    const drawn = new Map<Element | undefined, Leaf>();
    for (const leaf of leaves) {
      const name = String(leaf.data.name ?? '');
      const node = $('<div class="chart-treemap-node">')
        .css({ left: leaf.x0, top: leaf.y0, ...sizeOf(leaf) })
        .append($('<span class="chart-treemap-text">').text(name));
      if (showLabel) node.append($('<span class="chart-treemap-percent">').text(percentOf(leaf)));
      // A root without children is itself the single leaf. It has no group, so it gets no colour
      // here.
      if (leaf.parent) {
        const color = colorOf(leaf.parent.data.name ?? '');
        node.css({ 'background-color': color, color: colorUtils.getContrastColor(hexOf(color)) });
      }
      addAttributes(node, leaf.data, attributes, name.toLowerCase());
      drawn.set(node[0], leaf);
      this.root?.append(node);
    }

    watchMarks(this, '.chart-treemap-node', {
      describe: (node) => {
        const leaf = drawn.get(node);
        return leaf ? `${leaf.data.name ?? ''} ${percentOf(leaf)}` : '';
      },
      hover: (node) => {
        const leaf = drawn.get(node);
        const { left, top } = pageBox(node);
        if (leaf) pointTooltip(this.element, tooltipOf(leaf, percentOf(leaf)), { x: left + 12, y: top - 6 });
      },
    });
  }
}

/** The group's tooltip, else the words of a cell that is too small for them, else nothing. */
function tooltipOf(leaf: Leaf, percent: string): string {
  // The direct parent's markup is used; a `tooltip` on the leaf or on a higher ancestor is not
  // read.
  const own = leaf.parent?.data.tooltip;
  // As a function, the replacement goes in literally; in a plain string `replace` would expand
  // patterns such as "$&".
  const fill = (): string => asText(percent);
  if (own) return own.replace('%percent%', fill).replace('{{percent}}', fill);
  const { width, height } = sizeOf(leaf);
  // One short side is enough: 200 by 50 is small, 61 by 51 is not.
  const isSmall = width <= SMALL_CELL.width || height <= SMALL_CELL.height;
  return isSmall ? boldFirst(`${leaf.data.name ?? ''} `, percent) : '';
}
