import $ from 'jquery';
import { Control, control } from '../../core/Control';
import type { Given } from '../../core/settings';
import { whenShown } from '../../core/whenShown';
import '../../lists/emptymessage/EmptyMessage';
import * as actions from './actions';
import * as branches from './branches';
import * as dataset from './dataset';
import * as drawing from './drawing';
import * as leaves from './leaves';
import { bindPresses, type PressType, selectLeaf } from './presses';
import { COLOR_CLASSES, HIERARCHY_DEFAULTS, type HierarchySettings, type LeafRecord } from './settings';
import './Hierarchy.css';

export type { Selection } from './presses';
export { HIERARCHY_DEFAULTS, type HierarchySettings, type LeafRecord } from './settings';

const is =
  (wanted: PressType) =>
  (type?: string): boolean =>
    type === wanted;

/**
 * An organisation chart of leaves that are drawn from the page's template. It reports each press as "selected";
 * the page loads what is missing, and draws the chart anew for "forward" and "back".
 */
@control('hierarchy', HIERARCHY_DEFAULTS, { selector: '.hierarchy', restarts: true })
export class Hierarchy extends Control<HierarchySettings> {
  /** The list item that holds the root and its rows. */
  chart = $();
  /** This chart's leaves by the ids of their records, which another chart on the page may also have. */
  readonly leaves = new Map<string, JQuery>();
  /** The last press that was reported, until its click. */
  announced: { leaf: JQuery; eventType: PressType } | undefined;

  render = drawing.render;
  createLegend = drawing.createLegend;
  createLeaf = drawing.createLeaf;
  add = drawing.add;
  getTemplate = leaves.getTemplate;
  updateState = leaves.updateState;
  getAutomationAttributes = leaves.getAutomationAttributes;
  setAutomationAttributes = leaves.setAutomationAttributes;
  data = dataset.data;
  isLeaf = dataset.isLeaf;
  isSingleChildWithChildren = dataset.isSingleChildWithChildren;
  setColor = dataset.setColor;
  setRootColor = dataset.setRootColor;
  expand = branches.expand;
  collapse = branches.collapse;
  buildActionsMenu = actions.buildActionsMenu;
  getActionMenuItems = actions.getActionMenuItems;
  updateActions = actions.updateActions;
  closePopupMenu = actions.closePopupMenu;
  selectLeaf = selectLeaf;

  isBackEvent = is('back');
  isForwardEvent = is('forward');
  isAddEvent = is('add');
  isExpandEvent = is('expand');
  isCollapseEvent = is('collapse');
  isSelectedEvent = is('selected');
  isActionsEvent = is('actions');
  isActionEvent = is('action');

  override build(): void {
    const { element, settings } = this;
    settings.rootId = element.attr('id') || settings.rootId;
    settings.colorClass = COLOR_CLASSES;
    const [root] = Array.isArray(settings.dataset) ? settings.dataset : [];
    if (!root) {
      this.childControl(element, 'emptymessage', settings.emptyMessage);
      return;
    }
    this.setClass(element, 'hierarchy');
    if (root.children?.length || this.isStackedLayout()) this.render(root);
    if (settings.leafWidth && settings.leafHeight) addSizeRule(settings.leafWidth, settings.leafHeight);
    if (settings.layout) this.setLayout(settings.layout);
    this.setAutomationAttributes();
    this.centre();
    // A chart in a closed tab has no middle yet.
    let isWaiting = !element[0]?.offsetWidth;
    whenShown(this, element, () => {
      if (isWaiting && !element.scrollLeft()) this.centre();
      isWaiting = false;
    });
  }
  override handleEvents(): void {
    bindPresses(this);
    this.on('animateopencomplete animateclosedcomplete', ({ target }) => {
      $(target).removeClass('is-sliding');
    });
  }

  /** The chart stays as it is drawn: its settings know nothing of loaded children and closed branches. */
  override startAgain(): void {}

  leafOf(id: string | undefined): JQuery {
    return this.leaves.get(String(id)) ?? $();
  }
  isPagingLayout(): boolean {
    return this.settings.layout === 'paging';
  }
  isMobileOnly(): boolean {
    return this.settings.layout === 'mobile-only';
  }
  isStackedLayout(): boolean {
    return this.settings.layout === 'stacked';
  }
  setLayout(layout: string): void {
    const asked = layout === 'stacked' ? layout : 'horizontal';
    this.setClass(
      this.element,
      `layout-is-${this.isPagingLayout() || this.isMobileOnly() ? this.settings.layout : asked}`,
    );
  }
  allowLazyLoad(record?: LeafRecord, type?: string): boolean {
    return !!record && !record.isLoaded && !record.isLeaf && type === 'expand';
  }

  /** Replaces this control by a new one, which has only the given settings. */
  reload(settings?: Given<HierarchySettings>): void {
    this.destroy();
    this.element.hierarchy(settings);
  }
  unbind(): this {
    branches.endSlides(this);
    this.element.empty();
    this.leaves.clear();
    return this;
  }
  override teardown(): this {
    branches.endSlides(this);
    super.teardown();
    this.leaves.clear();
    this.chart = $();
    return this;
  }

  /** Scrolls a chart that is wider than its element so that the root stands in the middle. */
  private centre(): void {
    const [host] = this.element;
    if (!host) return;
    const half = (host.scrollWidth - host.clientWidth) / 2;
    host.scrollLeft = this.element.css('direction') === 'rtl' ? -half : half;
  }
}

/** Sizes the leaves of all charts. The rule stays in the page, until a later one takes its place. */
function addSizeRule(widthPx: number, heightPx: number): void {
  const style = document.getElementById('hierarchyLeafStyles') ?? document.createElement('style');
  style.id = 'hierarchyLeafStyles';
  style.nonce = String(globalThis.VoskConfig?.nonce ?? '');
  style.textContent = `.hierarchy .leaf { width: ${Number(widthPx)}px; height: ${Number(heightPx)}px; }`;
  document.body.append(style);
}
