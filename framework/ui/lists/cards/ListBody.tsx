import './ListBody.css';
import {
  Children,
  type ComponentProps,
  isValidElement,
  type ReactNode,
  useDeferredValue,
  useImperativeHandle,
  useRef,
} from 'react';
import { EmptyStateIconTypes } from '../../../common/constants';
import { useLook } from '../../kit/layout/UISwitcher';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { actionText, EmptyStateComponent, type EmptyStateProps } from '../../kit/notices/EmptyStateComponent';
import { FieldHelperMessage } from '../../kit/notices/FieldHelperMessage';
import { text } from '../../kit/text';
import { orderOf, useSafeTaps, useSafeTapsBelowNotice } from '../../kit/useSafeTaps';
import { errorLoadingText } from './listEmptyState';

export { listEmptyState, notDownloadedText } from './listEmptyState';

/** All other properties go to the `<ul>`. */
export interface ListBodyProps extends ComponentProps<'ul'> {
  /** Shows the turning ring in place of the rows. */
  isLoading?: boolean;
  /** What a list without rows says; see `listEmptyState`. */
  empty: EmptyStateProps;
  /** Stands in place of the empty card's title, which is all that the classic look shows of it. */
  classicEmpty?: ReactNode;
  /** The rows, as `ListCard`s. */
  children?: ReactNode;
}

/** Stands above rows that could not be read again, or not to their end. */
export function ListFailure({
  messageAction,
  message = text('Label_ListMayBeOld', errorLoadingText()),
}: Pick<EmptyStateProps, 'messageAction'> & { message?: string }) {
  const notice = useRef<HTMLDivElement>(null);
  useSafeTapsBelowNotice(notice);
  return (
    <div className="list-failure" role="status" ref={notice}>
      <FieldHelperMessage type="warn" message={message} />
      {messageAction && (
        <button type="button" className="btn-tertiary" onClick={messageAction.action}>
          {actionText(messageAction)}
        </button>
      )}
    </div>
  );
}

/** So many rows fill any screen. */
const FIRST_ROWS = 40;

const isSelected = (row: ReactNode): boolean =>
  isValidElement<{ isSelected?: boolean }>(row) && row.props.isSelected === true;

/** The first rows of a long list are drawn at once, up to the selected one, and the others behind them. */
function Rows({ rows, ref, ...list }: ComponentProps<'ul'> & { rows: readonly ReactNode[] }) {
  const own = useRef<HTMLUListElement>(null);
  useImperativeHandle(ref, () => own.current as HTMLUListElement);
  useSafeTaps(own, orderOf(rows));
  const drawnFirst = Math.max(FIRST_ROWS, rows.findIndex(isSelected) + 1);
  const showsAll = useDeferredValue(true, rows.length <= drawnFirst);
  return (
    <ul {...list} ref={own} aria-busy={!showsAll || undefined}>
      {showsAll ? rows : rows.slice(0, drawnFirst)}
    </ul>
  );
}

/** What stands where a list is: the turning ring, the reason why there are no rows, or the rows. */
export function ListBody({
  isLoading,
  empty,
  classicEmpty,
  className = '',
  children,
  ...list
}: ListBodyProps) {
  const isModern = useLook() === 'modern';
  if (isLoading) return <BusyIndicator />;
  const rows = Children.toArray(children);
  if (rows.length)
    return (
      <>
        {empty.messageType === EmptyStateIconTypes.EmptyErrorLoading && <ListFailure {...empty} />}
        <Rows {...list} className={`filter-group-card ${className}`.trim()} rows={rows} />
      </>
    );
  return (
    <div className="filter-group-card-empty" role="status">
      {isModern ? (
        <EmptyStateComponent {...empty} />
      ) : (
        <p className="note">{classicEmpty ?? empty.messageTitle}</p>
      )}
    </div>
  );
}
