import './ModalShell.css';
import { type CSSProperties, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { returnToRefused } from '../fields/returnToRefused';
import { enterTopLayer } from '../popups/topLayer';
import { LayerContext, useBackButton } from '../useBackButton';
import { isSecondTap } from './secondTap';

export interface ModalShellProps {
  /** Escape, the device's back button, and a tap beside the content. */
  onDismiss?: () => void;
  /** A tap beside the content does nothing: it may be an accident. */
  ignoresTapsBeside?: boolean;
  /** A message or question rather than a form. */
  isAlert?: boolean;
  /** Says what is wrong: afterwards the first field that is marked for it has the focus. */
  isRefusal?: boolean;
  /** Whether the dialog's first entry has the focus at once. Else it is read from the top, as a form is. */
  startsInside?: boolean;
  /** The element that names it, or the name itself. */
  labelledBy?: string;
  /** The element that holds its message, which is then read out at once. */
  describedBy?: string;
  label?: string;
  className?: string;
  style?: CSSProperties;
  id?: string;
  children?: ReactNode;
}

/** The second half of a double tap that has closed a dialog must not press what lay behind it. */
function swallowSecondTap(event: MouseEvent): void {
  if (!isSecondTap(event)) return;
  event.preventDefault();
  event.stopPropagation();
}

/**
 * The browser's own modal dialog: it keeps the focus inside, gives it back at the end, and makes the page behind
 * it deaf. It never closes by itself; its owner stops drawing it.
 */
export function ModalShell(props: ModalShellProps) {
  const {
    ignoresTapsBeside,
    isAlert = false,
    isRefusal = false,
    startsInside,
    labelledBy,
    describedBy,
    label,
    className = '',
    style,
    id,
    children,
  } = props;
  const shell = useRef<HTMLDialogElement>(null);
  const isPressedBeside = useRef(false);
  const hasBeenTapped = useRef(false);
  const dismiss = useEffectEvent(() => props.onDismiss?.());
  useBackButton(() => props.onDismiss?.(), shell);

  useLayoutEffect(() => {
    const dialog = shell.current;
    if (!dialog) return;
    const open = (): void => {
      if (!dialog.open) dialog.showModal();
    };
    const onCancel = (event: Event): void => {
      if (event.target !== dialog) return; // a file picker that was closed says so as well
      event.preventDefault();
      dismiss();
    };
    open();
    if (isAlert) dialog.querySelector<HTMLElement>('.modal-buttonset button:enabled')?.focus();
    // No keyboard comes up before somebody wants to type.
    else if (!startsInside) dialog.focus();
    const leave = enterTopLayer(dialog);
    dialog.addEventListener('cancel', onCancel);
    dialog.addEventListener('close', open); // browsers close it at a second Escape, whatever we say
    return () => {
      dialog.removeEventListener('cancel', onCancel);
      dialog.removeEventListener('close', open);
      leave();
      // Chromium would leave the caret in here: the field behind gets the focus back, but no text.
      getSelection()?.removeAllRanges();
      dialog.close();
      if (isRefusal) returnToRefused();
      addEventListener('click', swallowSecondTap, { capture: true, once: true });
    };
  }, [isAlert, isRefusal, startsInside]);

  return createPortal(
    <dialog
      ref={shell}
      id={id}
      tabIndex={-1}
      className={`modal-container ${className}`.trim()}
      style={style}
      role={isAlert ? 'alertdialog' : undefined}
      aria-labelledby={labelledBy}
      aria-describedby={describedBy}
      aria-label={label}
      onPointerDown={(event) => {
        isPressedBeside.current = event.target === event.currentTarget;
      }}
      onClickCapture={(event) => {
        hasBeenTapped.current ||= !isSecondTap(event);
        if (hasBeenTapped.current) return;
        // The second half of a double tap on what has opened it must not press the button that now lies there.
        event.preventDefault();
        event.stopPropagation();
      }}
      onClick={(event) => {
        event.stopPropagation(); // the row that opened it is not meant
        const isBeside = event.target === event.currentTarget && isPressedBeside.current;
        if (isBeside && !isSecondTap(event) && !ignoresTapsBeside) props.onDismiss?.();
      }}
      onKeyDown={(event) => event.stopPropagation()}
    >
      <LayerContext value={shell}>{children}</LayerContext>
    </dialog>,
    document.body,
  );
}
