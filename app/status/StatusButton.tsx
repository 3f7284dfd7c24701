import './StatusButton.css';
import { type MouseEvent, useEffect, useState } from 'react';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { OverflowPopup } from 'tavrin-common/ui/kit/popups/OverflowPopup';
import { text } from 'tavrin-common/ui/kit/text';
import type { StatusChangeModel } from './StatusChangeModel';
import { StatusOptionMenu } from './StatusOptionMenu';
import { NO_STATUS, shownAs, statusText } from './statusNames';

const FINAL: readonly string[] = ['WorkApprovedByCustomer', 'CancelledNotification'];

export interface StatusButtonProps {
  model: StatusChangeModel;
  /** The owner is reading the assignment anew. */
  isLoading?: boolean;
  /** False: it only shows the status. */
  isEnabled?: boolean;
  /** "is-next" fills it: the job to begin with while none runs. */
  className?: string;
  /** Settles what comes before a choice. False: the menu stays closed. */
  beforeMenu?: () => Promise<boolean>;
}

/** Longer than the server takes as a rule. */
const SLOW_MS = 1_000;
function useIsSlow(isBusy: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    if (!isBusy) return undefined;
    // While a question is open, it is the technician who takes his time.
    const timer = setTimeout(() => setIsSlow(!document.querySelector('dialog[open]')), SLOW_MS);
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isBusy]);
  return isSlow;
}

/** An assignment's status. A tap opens the menu of those that may follow. */
export function StatusButton({
  model,
  isLoading,
  isEnabled = true,
  className = '',
  beforeMenu,
}: StatusButtonProps) {
  const { status, isBusy: isChanging } = useStore(model, ({ state }) => state);
  const [anchor, setAnchor] = useState<Element>();
  const [isSettling, setIsSettling] = useState(false);
  const isBusy = isChanging || isSettling;
  const isSlow = useIsSlow(isBusy);
  if (!status || status === NO_STATUS) return null;

  const shown = shownAs(status);
  const hasMenu = isEnabled && !FINAL.includes(status);
  const classes = `status ${status} ${className}`.trim();
  const label = (
    <>
      <span className="status-lamp">
        <Icon source={isBusy ? '#icon-in-progress' : `#icon-status-${shown}`} />
      </span>
      {isSlow ? text('Label_CheckingStatus', 'Checking …') : statusText(shown)}
    </>
  );
  if (!hasMenu) return <span className={classes}>{label}</span>;

  async function open(event: MouseEvent): Promise<void> {
    event.stopPropagation(); // the card beneath is not meant
    if (isBusy || isLoading) return;
    const button = event.currentTarget;
    model.select();
    if (beforeMenu) {
      setIsSettling(true);
      const isSettled = await beforeMenu().finally(() => setIsSettling(false));
      if (!isSettled) return;
    }
    setAnchor(button);
  }
  return (
    <>
      {/* A button that is really disabled would not get the focus back from its dialogs. */}
      <button
        type="button"
        className={`btn-primary ${classes}`}
        aria-haspopup="dialog"
        aria-expanded={Boolean(anchor)}
        aria-busy={isBusy || undefined}
        aria-disabled={isBusy || isLoading || undefined}
        onClick={(event) => void open(event)}
      >
        {label}
        <Icon source="#icon-dropdown" className="icon-dropdown" />
      </button>
      {anchor && (
        <OverflowPopup
          anchor={anchor}
          side="right"
          label={statusText(shown)}
          className="assignment-status-menu-options"
          onClose={() => setAnchor(undefined)}
        >
          <StatusOptionMenu
            title={model.title}
            status={status}
            nextStatuses={model.nextStatuses}
            onChoose={(next) => void model.choose(next)}
          />
        </OverflowPopup>
      )}
    </>
  );
}
