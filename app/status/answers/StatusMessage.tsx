// The messages and questions of a status change.
import './StatusMessage.css';
import { useLookup } from 'tavrin-common/ui/controls/useLookup';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import type { MessageDialogProps } from 'tavrin-common/ui/kit/dialogs/dialogTypes';
import { text } from 'tavrin-common/ui/kit/text';
import { askAbout, type JobInQuestion, tellAbout } from '../../base/dialogs/askAbout';

interface StatusMessageProps extends Pick<MessageDialogProps, 'type' | 'title' | 'buttons' | 'onDismiss'> {
  message: string;
  /** Reasons or records, one in each line. Further paragraphs follow behind empty lines, as totals do. */
  details?: string;
  /** Where the lines of the details lead, as far as they lead anywhere. */
  ways?: readonly ((() => void) | undefined)[];
  /** What may turn out while the message is read. */
  news?: Promise<string | undefined>;
}

/** A record's line without its empty items. It wraps between two items rather than within one. */
function Line({ line, way }: { line: string; way?: () => void }) {
  const items = line.split(' | ').filter(Boolean);
  const words = items.map((item, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two items may read alike, and the line never changes
    <span key={place}>{place < items.length - 1 ? `${item} | ` : item}</span>
  ));
  return (
    <li>
      {way ? (
        <button type="button" onClick={way}>
          {words}
        </button>
      ) : (
        words
      )}
    </li>
  );
}

/** A message with the reasons or records that it speaks of. */
export function StatusMessage({
  message,
  details = '',
  ways = [],
  news,
  title,
  ...dialog
}: StatusMessageProps) {
  const [listed = '', ...paragraphs] = details.split(/\n{2,}/);
  const lines = listed.split('\n').filter(Boolean);
  const found = useLookup(news, () => news);
  const ofType = text(dialog.type === 'error' ? 'Label_ErrorTitle' : 'Label_ConfirmationTitle');
  return (
    <MessageDialog {...dialog} title={title ?? ofType} className="status-message">
      <p>{message}</p>
      {lines.length > 0 && (
        <ul className="message-list">
          {lines.map((line, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two records may read alike, and the list never changes
            <Line key={place} line={line} way={ways[place]} />
          ))}
        </ul>
      )}
      {paragraphs.map((paragraph) => (
        <p key={paragraph} className="message-totals">
          {paragraph}
        </p>
      ))}
      {news && <p role="status">{found}</p>}
    </MessageDialog>
  );
}

/** The next step towards the wanted status. */
export interface WayOn {
  /** The words for the wanted status, such as "Finish work". */
  readonly towards: string;
  /** The button that leads there; absent when the step is to be taken on the screen behind the message. */
  readonly button?: string;
  readonly ways?: StatusMessageProps['ways'];
  /** Once it is true, the message closes as if that button had been pressed. */
  readonly isOvertaken?: Promise<boolean>;
  /** What the technician should know before that step. */
  readonly news?: Promise<string | undefined>;
}

/**
 * Says why the status stays as it is. What has a way on is no error, but comes first. True: the technician wants to be led
 * there.
 */
export const showRefusal = async (
  job: JobInQuestion,
  message: string,
  details?: string,
  wayOn?: WayOn,
): Promise<boolean> =>
  (await tellAbout<boolean>(job, (answer) => {
    void wayOn?.isOvertaken?.then((isOvertaken) => isOvertaken && answer(true));
    return (
      <StatusMessage
        type={wayOn ? 'info' : 'error'}
        title={wayOn?.towards}
        message={message}
        details={details}
        ways={wayOn?.ways?.map(
          (way) =>
            way &&
            (() => {
              answer();
              way();
            }),
        )}
        news={wayOn?.news}
        buttons={[
          { text: text('Button_Close'), isPrimary: !wayOn?.button, click: () => answer() },
          ...(wayOn?.button ? [{ text: wayOn.button, isPrimary: true, click: () => answer(true) }] : []),
        ]}
        onDismiss={() => answer()}
      />
    );
  })) ?? false;

/** Says what went wrong beside a change that was made. */
export const showWarning = (job: JobInQuestion, message: string): Promise<void> =>
  tellAbout<never>(job, (answer) => (
    <StatusMessage
      type="error"
      message={message}
      buttons={[{ text: text('Button_Ok'), isPrimary: true, click: () => answer() }]}
      onDismiss={() => answer()}
    />
  ));

/** Asks for a Yes, and stays until it is answered: a tap beside it may be an accident. */
export const askToGoOn = async (
  job: JobInQuestion,
  message: string,
  details?: string,
  ask: typeof askAbout = askAbout,
): Promise<boolean> =>
  (await ask<boolean>(job, (answer) => (
    <StatusMessage
      type="warn"
      message={message}
      details={details}
      buttons={[
        { text: text('Button_No'), click: () => answer(false) },
        { text: text('Button_Yes'), isPrimary: true, click: () => answer(true) },
      ]}
    />
  ))) ?? false;
