import type { AutomationAttributes } from '../../core/attributes';
import type { EmptyMessageSettings } from '../../lists/emptymessage/EmptyMessage';

export interface LeafAction {
  value?: string;
  url?: string;
  disabled?: boolean;
  /** What "selected" reports as `actionReference`. A record whose `type` is "separator" makes the item a line. */
  data?: unknown;
  menu?: readonly { value: string }[];
}

/** A node of the chart. The template may show any further field. */
export interface LeafRecord {
  [field: string]: unknown;
  id?: string;
  children?: LeafRecord[];
  /** Says that the record has no children, now or later. */
  isLeaf?: boolean;
  isExpanded?: boolean;
  isLoaded?: boolean;
  isRootNode?: boolean;
  colorClass?: string;
  /** In the paging layout, the dataset that the back button returns to. */
  parentDataSet?: LeafRecord[];
  attributes?: AutomationAttributes;
  menu?: { details?: readonly { key: string; value: string }[]; actions?: readonly LeafAction[] };
  /** Makes the root a title over several roots. */
  isMultiRoot?: boolean;
  multiRootText?: string;
  /** In the stacked layout, the records above the centred one. */
  ancestorPath?: LeafRecord[];
  centeredNode?: LeafRecord;
}

export interface HierarchySettings {
  /** A record whose `legendKey` field has an entry's value gets that entry's colour. */
  legend: readonly { label: string; value: unknown }[];
  legendKey: string;
  /** The first record is the root. */
  dataset: LeafRecord[];
  /** The records that `add` has drawn since the last click on a leaf's button. */
  newData: LeafRecord[];
  /** The id of the element that holds a leaf's markup. */
  templateId: string;
  /** A leaf's size in pixels, which counts only when both are given. */
  leafHeight: number | null;
  leafWidth: number | null;
  /** Any value says that children may come later: only `isLeaf` then makes a record a leaf. */
  beforeExpand: unknown;
  /** Gives the root's children that are leaves a row of their own. */
  renderSubLevel: boolean;
  layout: 'horizontal' | 'stacked' | 'paging' | 'mobile-only';
  /** The id of the element that the chart goes into, where the control's element has none. */
  rootId: string | null;
  emptyMessage: Partial<EmptyMessageSettings>;
  /** The classes of the legend's colours. The control writes them. */
  colorClass?: readonly string[];
}

export const HIERARCHY_DEFAULTS: HierarchySettings = {
  legend: [],
  legendKey: '',
  dataset: [],
  newData: [],
  templateId: '',
  leafHeight: null,
  leafWidth: null,
  beforeExpand: null,
  renderSubLevel: false,
  layout: 'horizontal',
  rootId: null,
  emptyMessage: { title: '[NoData]', info: '', icon: 'icon-empty-no-data-new' },
};

export const COLOR_CLASSES = [
  'azure08',
  'turquoise02',
  'amethyst06',
  'slate06',
  'amber06',
  'emerald07',
  'ruby06',
];
