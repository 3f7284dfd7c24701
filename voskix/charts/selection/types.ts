import type { ChartRecord, Series } from '../settings';

/** What a page gives to select an element by call. */
export interface SelectionOptions {
  fieldName?: string;
  fieldValue?: unknown;
  index?: number;
  /** A record that is equal to the point or the series. */
  data?: unknown;
  elem?: Element | JQuery;
  groupName?: string;
  groupValue?: unknown;
  groupIndex?: number;
}

/** How a chart is built, as far as selecting in it depends on that. */
interface ChartShape {
  /** The root of the drawing. */
  svg: Element | undefined;
  type: string;
  dataset: Series[];
  isGrouped?: boolean;
  isSingle?: boolean;
  isStacked?: boolean;
}
export interface ChartContext extends ChartShape {
  selectable: boolean;
  isPie?: boolean;
  /** The series as drawn. */
  chartData?: Series[];
}
export interface SelectionRequest extends ChartShape {
  task: 'selected' | 'unselected';
  container: JQuery;
  /** The clicked element, or a selector of it. */
  selector: Element | string;
  /** Whether the host's handlers run. */
  isTrigger?: boolean;
  isTargetBar?: boolean;
  d?: ChartRecord;
  i: number;
}

export interface Selected {
  elem: Element;
  data?: ChartRecord;
  /** Stands for `data` where the legend of a positive-negative chart has selected. */
  bardata?: ChartRecord;
  index?: number;
}
interface SelectedGroup {
  groupIndex: number;
  groupElem: Element;
  groupItems: Selected[];
}
export type SelectionList = (Selected | SelectedGroup)[];
