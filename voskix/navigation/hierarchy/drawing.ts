// The chart as nested lists of leaves.
import $ from 'jquery';
import { createIconElement } from '../../core/icons';
import { uniqueId } from '../../core/uniqueId';
import { turn } from './branches';
import { withDescendants } from './dataset';
import type { Hierarchy } from './Hierarchy';
import { drawLeaf } from './leaves';
import { putRecord, recordOf } from './records';
import { COLOR_CLASSES, type LeafRecord } from './settings';

/**
 * The legend is split over at most two lists: four entries in the first and all the rest in the
 * second, so nine entries give lists of four and five.
 */
const FIRST_LEGEND_LIST = 4;

/**
 * Builds the chart from the outside in. The order matters: `this.chart` must be set before
 * `createLeaf` runs, because that method looks up and attaches the rows there, and the roots must
 * be in the chart before the rows, because the top row is inserted after the last root.
 */
export function render(this: Hierarchy, record: LeafRecord): void {
  const { element, settings } = this;
  const home = $(document.getElementById(settings.rootId ?? '') ?? element[0] ?? []);
  const chart = $('<li class="chart">').toggleClass('has-single-child', this.isSingleChildWithChildren());
  this.own($('<ul class="container">').append(chart).appendTo(home));
  this.chart = chart;
  if (settings.legend.length) this.createLegend(this.own($('<legend>').prependTo(home)));
  // The colours go onto the record before its leaf is drawn, because the markup is filled in from
  // the record's fields.
  this.setColor(record);

  const isPaging = this.isPagingLayout();
  const back = isPaging && record.parentDataSet ? drawBack(this, record) : undefined;
  const roots = drawRoots(this, record).addClass('root');
  chart
    .toggleClass('has-back', !!back)
    .append(back ? $('<div class="back-container">').append(back, roots) : roots);

  // Both lists start detached, and `createLeaf` attaches a list when the first child goes into it.
  // With `renderSubLevel`, a leaf A and a branch B end up in the top row and the sub-level. With
  // paging, both go into `child-nodes`.
  const topRow = $('<ul>').addClass(isPaging ? 'child-nodes' : 'top-level');
  const subLevel = $('<ul class="sub-level">');
  const children = record.children ?? [];
  for (const child of children)
    this.createLeaf(child, isPaging || (settings.renderSubLevel && this.isLeaf(child)) ? topRow : subLevel);
  const grandchildren = children.flatMap((child) => child.children ?? []);
  // `slice(1)` drops the grandchild itself, so what is added starts three levels below the root.
  // For root, a, b, c, d in one line of descent, the grandchild is b and the records added are c
  // and d.
  settings.newData = [
    ...settings.newData,
    ...grandchildren.flatMap((each) => withDescendants(each).slice(1)),
  ];
  // A sub-level that received no child is still without a parent here, which is how its absence is
  // detected. With paging the filter matches nothing and no class is set.
  topRow.filter('.top-level').toggleClass('no-sublevel', !subLevel.parent().length);
}

function drawBack(self: Hierarchy, record: LeafRecord): JQuery {
  const id = `${uniqueId(self.element, 'hierarchy')}-back-button`;
  const button = $('<button type="button" class="btn-icon hide-focus btn-back">')
    .attr({ id, 'data-automation-id': `automation-id-${id}` })
    .append(createIconElement('caret-left'), '<span>Back</span>');
  // The button carries a copy of the record, so `recordOf` gives a press on it the same kind of
  // data as a press on a leaf, including the `parentDataSet` to go back to.
  putRecord(button, record);
  return $('<div class="back">').append(button);
}

/**
 * Gives one of three forms: a bare title, a single root, or the ancestors followed by the centred
 * node. `render` adds the class `root` to whatever comes back.
 */
function drawRoots(self: Hierarchy, record: LeafRecord): JQuery {
  const { isMultiRoot, multiRootText = '', ancestorPath, centeredNode } = record;
  // The title does not go through `drawLeaf`, so it is not noted in `leaves` and has no record of
  // its own.
  if (isMultiRoot)
    return $('<div class="leaf multiRoot">').append($('<div>').append($('<h2>').text(multiRootText)));
  if (!ancestorPath) {
    const root = (self.isStackedLayout() && centeredNode) || record;
    const leaf = drawLeaf(self, root).addClass('is-selected');
    self.updateState(leaf, true, root);
    return leaf;
  }
  // The class `ancestor` must be there before `updateState`, which reads it to leave
  // `aria-expanded` off the button. The action "add" marks an ancestor as expanded and loaded even
  // when its record lists no children.
  const leaves = [...ancestorPath, ...(centeredNode ? [centeredNode] : [])].flatMap((each) => {
    const leaf = drawLeaf(self, each).addClass('ancestor');
    self.updateState(leaf, false, each, 'add');
    return leaf.get();
  });
  // The last leaf is the centred node if there is one, otherwise the nearest ancestor. Empty input
  // selects nothing.
  leaves.at(-1)?.classList.add('is-selected');
  return $(leaves);
}

export function createLegend(this: Hierarchy, legend: JQuery): void {
  // The position in the legend picks the colour here just as it does for the records, so a key
  // matches its leaves. There are seven colours, so an eighth entry gets a key without a colour
  // class.
  const items = this.settings.legend.map(({ label }, index) =>
    $('<li>').append($('<span class="key">').addClass(COLOR_CLASSES[index] ?? ''), $('<span>').text(label)),
  );
  for (const group of [items.slice(0, FIRST_LEGEND_LIST), items.slice(FIRST_LEGEND_LIST)])
    if (group.length) legend.append($('<ul>').append(group));
}

/** Draws records with all their descendants into a list. A record that the chart holds already is not drawn again. */
export function createLeaf(
  this: Hierarchy,
  records: LeafRecord | readonly LeafRecord[],
  given: JQuery,
): void {
  const { chart } = this;
  // One of the three named rows is looked up in the chart and reused, so later calls extend the
  // existing row. A nested list has none of these names and is used as given.
  const [row] = ['top-level', 'sub-level', 'child-nodes'].filter((name) => given.hasClass(name));
  const present = row ? chart.children(`.${row}`) : $();
  const list = present.length ? present : given;
  if (!list.parent().length) {
    if (row === 'top-level') chart.children('.root').last().after(list);
    else chart.append(list);
  }
  for (const record of [records].flat()) {
    this.setColor(record);
    // Ids are compared as strings, so 7 and "7" are the same leaf. For a leaf that exists already,
    // the steps below still run, which lets new descendants be drawn under it.
    if (!this.leaves.has(String(record.id)))
      $('<li>').addClass(branchClassOf(record)).append(drawLeaf(this, record)).appendTo(list);
    const leaf = this.leafOf(record.id);
    const isRoot = leaf.hasClass('root');
    // With paging, a branch shows on a page of its own.
    const isClosed = record.isExpanded === false && !isRoot && !this.isPagingLayout();
    if (record.children?.length && !isRoot)
      this.createLeaf(record.children, listUnder(leaf).toggleClass('is-closed', isClosed));
    // `updateState` marks a record with children as expanded, so a branch that was given as closed
    // needs "collapse" here to stay closed.
    this.updateState(leaf, false, record, isClosed ? 'collapse' : undefined);
  }
}

/**
 * An undefined `isExpanded` counts as expanded; just an explicit false gives the collapsed class.
 */
function branchClassOf({ isLeaf, isExpanded }: LeafRecord): string {
  if (isLeaf) return '';
  return isExpanded === false ? 'branch-collapsed' : 'branch-expanded';
}

/** The list of a leaf's children, made at first need. */
function listUnder(leaf: JQuery): JQuery {
  const branch = leaf.closest('li');
  const present = branch.children('ul').last();
  if (present.length) return present;
  // A list directly below one of the chart's rows goes without the class `sublist`; deeper ones
  // get it.
  return $('<ul>').toggleClass('sublist', !branch.parent().is('.sub-level, .child-nodes')).appendTo(branch);
}

/** Draws loaded children under their leaf. */
export function add(this: Hierarchy, id: string, record: LeafRecord, children: readonly LeafRecord[]): void {
  const leaf = this.leafOf(record.id ?? id);
  if (!leaf.length) return;
  // Nothing is drawn under a root here, whether the given record or the leaf's own copy says that
  // it is one, but its state is still updated below.
  if (!record.isRootNode && !recordOf(leaf).isRootNode) {
    this.settings.newData = [...this.settings.newData, ...children];
    this.createLeaf(children, listUnder(leaf));
  }
  // The user may have closed the branch again while its children were loading.
  const isClosed = leaf.nextAll('.is-closed').length > 0;
  // "add" sets the record to expanded whatever the list looks like, so `turn` has to follow with
  // the real state.
  this.updateState(leaf, false, null, 'add');
  turn(this, leaf, !isClosed);
  this.setAutomationAttributes();
}
