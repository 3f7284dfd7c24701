import './InfiniteList.css';
import { observeElementRect, useVirtualizer } from '@tanstack/react-virtual';
import { type ComponentProps, Fragment, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { text } from '../../kit/text';

/** Rows that are drawn beyond each edge, so that the Tab key finds the next one. */
const OVERSCAN = 4;
/** The next page is asked for this many rows before the end. */
const ROWS_AHEAD = 10;

/** What the list puts on the `<li>` of each row. */
export type RowPlace = Pick<ComponentProps<'li'>, 'ref' | 'style' | 'aria-posinset' | 'aria-setsize'> & {
  'data-index': number;
};

export interface InfiniteListProps<T> {
  /** The rows that are loaded so far. */
  list?: readonly T[];
  /** Draws the `<li>` of a row in view. Without it each entry of the list is the content of its row. */
  renderRow?: (entry: T, place: RowPlace) => ReactNode;
  hasNextPage?: boolean;
  isNextPageLoading?: boolean;
  loadNextPage?: (() => unknown) | null;
  /** The height of a row in pixels. A row whose texts wrap is higher. */
  rowHeight?: number;
  /** The row that is in view at the start. */
  startIndex?: number;
  className?: string;
}

const plainRow = (entry: unknown, place: RowPlace) => <li {...place}>{entry as ReactNode}</li>;

/** A long list of which only the rows in view are on the page. It fills its parent, which needs a height. */
export function InfiniteList<T = ReactNode>(props: InfiniteListProps<T>) {
  const { list = [], renderRow = plainRow, hasNextPage = false, isNextPageLoading = false } = props;
  const { rowHeight = 20, className = '' } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer<HTMLDivElement, HTMLLIElement>({
    count: list.length + (hasNextPage ? 1 : 0),
    overscan: OVERSCAN,
    getScrollElement: () => scroller.current,
    estimateSize: () => rowHeight,
    // The first drawing already has its rows, and a list that is hidden for a while keeps them.
    initialRect: { width: innerWidth, height: innerHeight },
    observeElementRect: (own, report) => observeElementRect(own, (rect) => rect.height > 0 && report(rect)),
    measureElement: (row) => Math.max(row.offsetHeight, rowHeight),
    useFlushSync: false,
  });
  const drawn = virtualizer.getVirtualItems();

  const showStart = useEffectEvent(() => {
    if (props.startIndex) virtualizer.scrollToIndex(props.startIndex, { align: 'center' });
  });
  useEffect(() => showStart(), []);

  const isNearEnd = (drawn.at(-1)?.index ?? 0) >= list.length - ROWS_AHEAD;
  const loadNextPage = useEffectEvent(() => void props.loadNextPage?.());
  // biome-ignore lint/correctness/useExhaustiveDependencies: the end may still be in view after a page has come
  useEffect(() => {
    if (isNearEnd && hasNextPage && !isNextPageLoading) loadNextPage();
  }, [isNearEnd, hasNextPage, isNextPageLoading, list.length]);

  function rowAt(index: number): ReactNode {
    const entry = list[index];
    const place: RowPlace = {
      ref: virtualizer.measureElement,
      style: { minHeight: rowHeight },
      'data-index': index,
      'aria-posinset': index + 1,
      'aria-setsize': hasNextPage ? -1 : list.length,
    };
    if (index < list.length) return renderRow(entry as T, place);
    return (
      <li {...place} className="infinite-list-loading note">
        {text('Label_Loading', 'Loading...')}
      </li>
    );
  }
  const [above, end] = [drawn[0]?.start ?? 0, drawn.at(-1)?.end ?? 0];
  return (
    <div ref={scroller} className={`infinite-list ${className}`.trim()}>
      <ul style={{ paddingTop: above, paddingBottom: virtualizer.getTotalSize() - end }}>
        {drawn.map(({ index }) => (
          <Fragment key={index}>{rowAt(index)}</Fragment>
        ))}
      </ul>
    </div>
  );
}
