/*
 * Draws the common frame of messages and questions inside `ModalShell`: a header with sign and
 * title, the body, and a row of buttons. Whether it counts as an alert decides its role, its first
 * focus and whether the body is read out as its description. Clicks go straight to the caller's
 * handlers, and none of them closes it from here.
 */
import { useId } from 'react';
import { Icon } from '../icons/Icon';
import { DialogSubject, DialogTitle } from './DialogTitle';
import type { DialogButton, MessageDialogProps } from './dialogTypes';
import { ModalShell } from './ModalShell';

/**
 * `warn` is drawn with the sign `alert`; the value ends up in both the icon's source and its
 * class.
 */
const SIGNS = { error: 'error', info: 'info', warn: 'alert' } as const;

/**
 * Primary wins: a button with both flags gets `btn-modal-primary`.
 */
const classOf = ({ isPrimary, isDelete }: DialogButton): string =>
  isPrimary ? 'btn-modal-primary' : isDelete ? 'btn-modal-delete' : 'btn-modal';

/**
 * A dialog with title and buttons. With a type it is a message or question: what it says is then larger than its
 * title.
 */
export function Dialog({
  title,
  type,
  buttons,
  onDismiss,
  className,
  name,
  isMessage,
  children,
}: MessageDialogProps) {
  const [titleId, bodyId] = [useId(), useId()];
  const sign = type && SIGNS[type];
  // An explicit `isMessage`, even false, wins over the type. Left out, `type="error"` gives true
  // and no type gives false.
  const isAlert = isMessage ?? Boolean(sign);
  return (
    <ModalShell
      id={name}
      isAlert={isAlert}
      isRefusal={type === 'error'}
      labelledBy={title ? titleId : undefined}
      describedBy={isAlert ? bodyId : undefined}
      onDismiss={onDismiss}
      className={className}
    >
      <div className="common-modal-content">
        {(title || sign) && (
          <header className="common-modal-header">
            {sign && (
              <span className="bezel">
                <Icon source={`#icon-${sign}`} className={`icon-${sign}`} />
              </span>
            )}
            <DialogTitle id={titleId}>{title}</DialogTitle>
          </header>
        )}
        <div id={bodyId} className="common-modal-body-wrapper">
          <DialogSubject value={undefined}>
            {typeof children === 'string' ? <p>{children}</p> : children}
          </DialogSubject>
        </div>
        <div className="modal-buttonset">
          {buttons.map((button) => (
            <button
              key={button.text}
              type="button"
              className={classOf(button)}
              disabled={button.disabled}
              onClick={button.click}
            >
              {button.text}
            </button>
          ))}
        </div>
      </div>
    </ModalShell>
  );
}

/**
 * The spread comes last, so an `isMessage` from the caller replaces this one.
 */
export const MessageDialog = (props: MessageDialogProps) => <Dialog isMessage {...props} />;
