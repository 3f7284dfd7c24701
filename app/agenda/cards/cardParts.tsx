// The pieces that the classic and the modern card share.
import './cardParts.css';
import type { ReactNode } from 'react';
import { ViewCachedTransactionActionCreator } from 'tavrin-common/actions/ViewCachedTransactionActionCreator';
import { noNumberYet } from 'tavrin-common/common/entities/jobNumber';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { openCachedTransactions, openTransactionViewer } from '../../base/navigation/openTransactions';
import { AssignmentButton } from '../../status/AssignmentButton';
import { whenSent } from '../../status/whenSent';
import type { AgendaCard } from './AgendaCard';
import type { CardFacts } from './CardFactsStore';
import type { CardLine, CardWords } from './cardLines';
import { logQueryOf, textOn } from './cardRecords';
import { assignmentForStatus, isRunning } from './cardStatus';

/** What a tap on a card leads to. It stays the same object as long as the list shows. */
export interface CardActions {
  open(card: AgendaCard): void;
  toggleSelected(card: AgendaCard): void;
  /** Settles what the office has done to the job. False: there is nothing to go on with. */
  settleChanges(card: AgendaCard): Promise<boolean>;
  showPendingItems(): void;
}

/** A card is drawn again only when one of these is another value or object than before. */
export interface CardProps {
  card: AgendaCard;
  words: CardWords;
  facts: CardFacts;
  actions: CardActions;
  status: number;
  lastChangeStatusDate?: number;
  /** The office has not accepted all of its time and costs. */
  hasPendingItems: boolean;
  /** Some of these the technician has not handed in. */
  isToBeHandedIn?: boolean;
  isDownloaded: boolean;
}

function Sign({ icon, label, onClick }: { icon: string; label: string; onClick?: () => void }) {
  const symbol = <Icon source={`#icon-${icon}`} className={`icon-${icon}`} />;
  return onClick ? (
    <button
      type="button"
      className="bezel work-order-status-icon"
      aria-label={label}
      title={label}
      onClick={onClick}
    >
      {symbol}
    </button>
  ) : (
    <span className="bezel" role="img" aria-label={label} title={label}>
      {symbol}
    </span>
  );
}

const safetyDue = (): string => text('Label_UnreportedSafetyCheck', 'Safety check not reported');

const SafetySign = ({ facts: { safetyCheck } }: CardProps) =>
  safetyCheck && (
    <Sign
      icon={safetyCheck === 'Due' ? 'alert' : 'success'}
      label={safetyCheck === 'Due' ? safetyDue() : text('Label_SafetyCheckReported', 'Safety check reported')}
    />
  );

/** What is still to be done with approved work; nothing while reports of it wait on this device. */
function workLeft({ card, facts, hasPendingItems, isToBeHandedIn }: CardProps): string | undefined {
  if (facts.transactions !== 'Pending' || card.isRefusedWork) return undefined;
  if (isToBeHandedIn) return text('Label_NotHandedIn', 'Hours or costs are not handed in for approval yet');
  if (hasPendingItems) return text('Label_AwaitsApproval', 'Awaits approval');
  return facts.cachedCount ? undefined : text('Label_PendingTransactions', 'Pending transactions');
}

/** Says that the office has refused something of the job, or the job itself. */
export const refused = ({ card, facts }: Pick<CardProps, 'card' | 'facts'>): string | undefined =>
  card.isRefusedWork || facts.transactions === 'Failed'
    ? text('Label_FailedTransactions', 'Failed transactions')
    : undefined;

function TransactionSign(props: CardProps) {
  const { card, actions, hasPendingItems } = props;
  const failure = refused(props);
  if (failure) {
    // The log has nothing of work that the server has not taken.
    const show = () =>
      card.isRefusedWork ? openCachedTransactions(card) : openTransactionViewer(logQueryOf(card));
    return <Sign icon="error" label={failure} onClick={show} />;
  }
  const label = workLeft(props);
  if (!label) return null;
  return hasPendingItems ? (
    <Sign icon="doc-check" label={label} onClick={actions.showPendingItems} />
  ) : (
    <Sign icon="pending" label={label} />
  );
}

/** The words of the signs that ask for patience or care, since no finger can hover over them. */
export const SignNotes = (props: CardProps) =>
  [props.facts.safetyCheck === 'Due' && safetyDue(), refused(props), workLeft(props)].map(
    (words) =>
      words && (
        <p key={words} className="note" aria-hidden="true">
          {words}
        </p>
      ),
  );

/** Says of unsent changes which status sends them, or that one of them was refused. */
function useUnsentLabel({ status, facts: { waitsForStatus, isHeldUp } }: CardProps): string {
  useIsServerUsable(); // what keeps them here may change
  if (isHeldUp) return text('Label_UnsentHeldUp', 'Not sent yet: needs your decision');
  return (
    (waitsForStatus && whenSent(status)) || text('Label_UnsubmittedTransactions', 'Unsubmitted transactions')
  );
}
/** What the device has not sent yet. Drafts stand in a line of their own, since no status sends them. */
export function UnsentCount(props: CardProps) {
  const { card, status, facts } = props;
  const { cachedCount = 0, draftCount = 0 } = facts;
  const isTimeRunning = facts.isTimeRunning && isRunning(status); // the status is known before the facts
  const unsent = useUnsentLabel(props);
  if (!IsFeatureEnabled('CachedTransactionsCount') || !(cachedCount || draftCount || isTimeRunning))
    return null;
  const line = (count: number, label: string) =>
    count > 0 && (
      <span>
        <span className="badge">
          {ViewCachedTransactionActionCreator.convertCachedTransactionsCount(count)}
        </span>{' '}
        {label}
      </span>
    );
  return (
    <button type="button" className="cached-transactions note" onClick={() => openCachedTransactions(card)}>
      {line(cachedCount, unsent)}
      {line(draftCount, text('Label_SavedAsDraft', 'Saved as draft'))}
      {isTimeRunning && <span>{text('Label_TimeIsRunning', 'Time is running')}</span>}
    </button>
  );
}

/** Work that was made on this device gets its number from the office. */
const untitled = (card: AgendaCard): string =>
  textOn(card, 'orderNumber') ? text('Label_OpenAssignment', 'Open assignment') : noNumberYet();

/** The heading with its signs. Its text is the button that opens the job, and takes the taps on the whole card. */
export function CardHeading({
  title,
  canOpen,
  children,
  ...props
}: CardProps & { title?: string; canOpen: boolean; children?: ReactNode }) {
  return (
    <h3>
      <button
        type="button"
        className="open-card"
        disabled={!canOpen}
        onClick={() => props.actions.open(props.card)}
      >
        {title || untitled(props.card)}
      </button>
      <SafetySign {...props} />
      <TransactionSign {...props} />
      {children}
    </h3>
  );
}

export function CardLines({ lines }: { lines: readonly CardLine[] }) {
  const warranty = text('Under_Warranty', 'Under warranty');
  return (
    <ul className="lines">
      {lines.map((line) => (
        <li key={line.position}>
          {line.text !== warranty && <Icon source={line.icon} />}
          <span className={line.text === warranty ? 'warranty-indicator' : undefined}>{line.text}</span>
        </li>
      ))}
    </ul>
  );
}

export function CardStatusButton(props: CardProps & { isEnabled: boolean; isNext?: boolean }) {
  const { card, actions, isEnabled, isNext } = props;
  return (
    <AssignmentButton
      assignment={assignmentForStatus(card, props)}
      isEnabled={isEnabled}
      className={isNext ? 'is-next' : undefined}
      beforeMenu={() => actions.settleChanges(card)}
    />
  );
}

/** The job's card stands for one visit at a time. */
export const NextVisit = ({ card }: CardProps) =>
  card.hasNextVisit && <p className="note">{text('Label_NextVisit', 'Another visit follows')}</p>;

export const OfflineMark = () => (
  <p className="note offline-mark">{text('Label_ContentsDownloadedForOffline', 'Available offline')}</p>
);
