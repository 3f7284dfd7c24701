import type { AutomationAttributes } from '../../core/attributes';
import type { EmptyMessageSettings } from '../../lists/emptymessage/EmptyMessage';
import { NO_DATA_MESSAGE } from '../settings';

export interface TreemapNode {
  name?: string;
  value?: number;
  children?: TreemapNode[];
  /** The markup of a group's tooltips. "%percent%" or "{{percent}}" stands for the leaf's share. */
  tooltip?: string;
}
export interface TreemapSettings {
  /** The root record. An empty list is no data. */
  dataset: TreemapNode | never[];
  redrawOnResize: boolean;
  margin: { top: number; right: number; bottom: number; left: number };
  /** The colours of the groups. Null takes the theme's. */
  colors: string[] | null;
  showLabel: boolean;
  labelFormatter: string;
  showTitle: boolean;
  emptyMessage: Partial<EmptyMessageSettings>;
  attributes: AutomationAttributes;
}
export const TREEMAP_DEFAULTS: TreemapSettings = {
  dataset: [],
  redrawOnResize: true,
  margin: { top: 20, right: 20, bottom: 20, left: 20 },
  colors: null,
  showLabel: true,
  labelFormatter: '.0%',
  showTitle: true,
  emptyMessage: NO_DATA_MESSAGE,
  attributes: null,
};
