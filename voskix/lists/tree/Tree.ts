import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import { definePlugin } from '../../core/plugin';
import type { Given } from '../../core/settings';
import '../../fields/dropdown/Dropdown';
import * as adding from './adding';
import { Changes } from './Changes';
import { attachMenu } from './contextMenu';
import * as counts from './counts';
import * as dataset from './dataset';
import * as decoration from './decoration';
import * as dragging from './dragging';
import * as expansion from './expansion';
import * as icons from './icons';
import * as keys from './keys';
import * as rendering from './rendering';
import * as selection from './selection';
import { TREE_DEFAULTS, type TreeSettings } from './settings';
import { hasKeyInData, isFalse, isTrue, parseBool, type TreeNode } from './TreeNode';
import * as updating from './updating';
import './Tree.css';

export { TREE_DEFAULTS, type TreeSettings } from './settings';
export type { TreeBadge, TreeNode } from './TreeNode';

/**
 * A hierarchy as nested lists of links, drawn from records or made from the page's own markup. What is open and
 * selected lives in the markup; the setting `dataset` follows it.
 */
@control('tree', TREE_DEFAULTS, { selector: '.tree' })
export class Tree extends Control<TreeSettings> {
  isMultiselect = false;
  /** True while a dataset is drawn, and while a source has not answered. */
  loading = false;
  /** True while records are drawn: they select themselves unasked, and the folders are marked afterwards. */
  isDrawing = false;
  /** True while a node is drawn that only stays selected: a page would draw its details anew, and lose what is typed there. */
  isSilent = false;
  /** The records of the folders whose children a source has not given yet. Other nodes may be in them already. */
  readonly unloaded = new WeakSet<TreeNode>();
  /** How many questions the hooks were asked, and the number of the one that brought the selection. */
  questions = { count: 0, selecting: 0 };
  /** Whether the nodes are the page's own markup. */
  isFromMarkup = false;
  /** What the records do not hold yet. */
  readonly changes = new Changes(this.element[0]);
  /** The dataset as the tree itself last wrote it into the settings. */
  synchronised: TreeNode[] | undefined;
  /** The link that the tab key reaches. */
  current: HTMLElement | undefined;
  /** The item that was last selected or unselected. */
  activeItem: HTMLElement | null = null;
  /** The groups that are opening or closing. */
  sliding = $();
  /** The link whose context menu was opened last. */
  popupEl: JQuery | undefined;
  sortable: dragging.TreeSortState | undefined;
  /** The line that shows where a dragged node would land. */
  targetArrow = $();
  readonly linkSelector = 'a:not(.is-dragging-clone, .is-disabled)';

  loadData = dataset.loadData;
  arrangeDataset = dataset.arrangeDataset;
  addToDataset = dataset.addToDataset;
  findById = dataset.findById;
  syncNode = dataset.syncNode;
  syncDataset = dataset.syncDataset;
  addAutomationAttributes = dataset.addAutomationAttributes;
  hasKeyInData = hasKeyInData;
  isTrue = isTrue;
  isFalse = isFalse;
  parseBool = parseBool;

  decorateNode = decoration.decorateNode;
  getNodeHtml = rendering.getNodeHtml;
  getBadgeHtml = rendering.getBadgeHtml;
  getExpandTargetHtml = rendering.getExpandTargetHtml;
  getChildrenCountHtml = rendering.getChildrenCountHtml;
  hasIconClass = icons.hasIconClass;
  setTreeIcon = icons.setTreeIcon;
  setFolderIcon = icons.setFolderIcon;
  rotatePlusminus = icons.rotatePlusminus;
  childrenCountInit = counts.childrenCountInit;
  updateChildrenCount = counts.updateChildrenCount;
  updateAutoChildrenCount = counts.updateAutoChildrenCount;

  selectNode = selection.selectNode;
  selectNodeFinish = selection.selectNodeFinish;
  unSelectedNode = selection.unSelectedNode;
  setNodeStatus = selection.setNodeStatus;
  getSelectedStatus = selection.getSelectedStatus;
  initSelected = selection.initSelected;

  toggleNode = expansion.toggleNode;
  accessNode = expansion.accessNode;
  openNode = expansion.openNode;
  closeNode = expansion.closeNode;
  expandAll = expansion.expandAll;
  collapseAll = expansion.collapseAll;

  handleKeys = keys.handleKeys;
  getNextNode = keys.getNextNode;
  getPreviousNode = keys.getPreviousNode;
  setFocus = keys.setFocus;
  focusFirst = keys.focusFirst;

  addNode = adding.addNode;
  addAsChild = adding.addAsChild;
  addChildNodes = adding.addChildNodes;
  removeChildren = adding.removeChildren;
  convertFileToFolder = adding.convertFileToFolder;
  convertFolderToFile = adding.convertFolderToFile;
  updateNode = updating.updateNode;
  restoreEnablementState = updating.restoreEnablementState;
  attachMenu = attachMenu;
  createSortable = dragging.createSortable;
  setDragOver = dragging.setDragOver;

  get isAnimating(): boolean {
    return this.element.find(this.sliding).length > 0;
  }

  override settle(settings: TreeSettings): TreeSettings {
    const mode = this.element.attr('data-selectable')?.toLowerCase();
    if (mode === 'single' || mode === 'multiple') settings.selectable = mode;
    if (settings.useExpandTarget) settings.expandTarget = 'icon';
    return settings;
  }
  override build(): void {
    this.initTree();
    this.handleKeys();
    this.setupEvents();
    if (this.isFromMarkup || this.loadData(this.settings.dataset) === -1) dataset.finishLoading(this);
  }
  initTree(): void {
    const { selectable, sortable, dataset: records } = this.settings;
    this.isMultiselect = selectable === 'multiple';
    this.isFromMarkup = !records || (this.isFromMarkup && records === this.synchronised);
    this.setClass(this.element, 'tree');
    this.setClass(this.element, 'is-multiselect', this.isMultiselect);
    this.setClass(this.element, 'is-sortable', sortable);
    this.setAttr(this.element, {
      role: 'tree',
      tabindex: -1,
      'aria-multiselectable': this.isMultiselect || null,
    });
    if (!this.isFromMarkup) return;
    decoration.decorateAll(this);
    for (const link of this.element.find('.treeDropdown').siblings('a')) dataset.startDropdown(this, link);
  }
  setupEvents(): void {
    this.on('animateopencomplete animateclosedcomplete', (event) =>
      expansion.finishSlide(this, $(event.target)),
    );
    if (this.settings.sortable) dragging.bindDragging(this);
  }

  expandNode(link: Target, noSelect = true): void {
    this.toggleNode(link, null, { isExpandNode: true, noSelect });
  }
  collapseNode(link: Target, noSelect = true): void {
    this.toggleNode(link, null, { isExpandNode: false, noSelect });
  }

  /** Ends the handlers and the dragging, and leaves the nodes as they are. */
  unbind(): this {
    dragging.endSorting(this);
    this.off('contextmenu updated click focusin focusout keydown keypress pointerdown mousedown');
    return this;
  }
  override get isInUse(): boolean {
    const hasMenu = controlOf(this.popupEl, 'popupmenu')?.isOpen;
    return hasMenu || this.element.has('.dropdown.is-open').length > 0;
  }
  override updated(given?: Given<TreeSettings>): this {
    if (this.settings.dataset === this.synchronised) this.syncDataset();
    const hadFocus = this.element.has(':focus').length > 0;
    const { current } = this;
    super.updated(given);
    if (hadFocus) dataset.returnFocus(this, current);
    return this;
  }
  override teardown(): this {
    controlOf(this.popupEl, 'popupmenu')?.destroy();
    expansion.endSlides(this, this.sliding);
    this.unbind();
    this.changes.stop();
    super.teardown();
    if (this.isFromMarkup) decoration.undecorateAll(this);
    else this.element.empty();
    this.loading = false;
    this.popupEl = this.sortable = undefined;
    return this;
  }
  override destroy(): void {
    super.destroy();
    this.element.find('a').removeData('jsonData treeApi oldData');
  }
}

function treeNodeExpandCollapse(link: HTMLElement, operation: 'expandNode' | 'collapseNode'): void {
  const tree: Tree | undefined = $.data(link, 'treeApi');
  tree?.[operation](link);
}
definePlugin('expand', (link) => treeNodeExpandCollapse(link, 'expandNode'));
definePlugin('collapse', (link) => treeNodeExpandCollapse(link, 'collapseNode'));

declare global {
  interface JQuery {
    expand(): this;
    collapse(): this;
  }
}
