/*
 * Draws the settings of the application log and the buttons that download or clear it. Level and
 * retention are controlled by the parent: values come in as props and changes go out through
 * callbacks. Download and clearing call LoggerUtils directly, and a failure of either ends in the
 * same handler. The only state held here is whether the question before clearing is open.
 */
import './LogSettings.css';
import { useId, useState } from 'react';
import { logSettingConstants } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ConfirmDialog } from '../kit/dialogs/ConfirmDialog';
import { SwitchToggle } from '../kit/fields/SwitchToggle';
import { Textbox } from '../kit/fields/Textbox';
import { Icon } from '../kit/icons/Icon';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';

/**
 * Both limits are handed to the number box; nothing here checks a value against them again.
 */
const { LOG_RETENTION_MIN, LOG_RETENTION_MAX } = logSettingConstants;

export interface LogSettingsProps {
  isTrace: boolean;
  onTraceChange: (isTrace: boolean) => void;
  /** Days; the field stands only where its owner can store them. */
  retention?: string;
  /**
   * Its presence decides whether the retention box and the note about the download size are drawn.
   * The days come as the text of the box, which can be empty.
   */
  onRetentionChange?: (days: string) => void;
}

/** Level and retention are for the owner to store; the log itself is handed out or cleared at once. */
export function LogSettings({ isTrace, onTraceChange, retention, onRetentionChange }: LogSettingsProps) {
  const titleId = useId();
  // Opened by the Clear Log button and closed by either answer; the log is touched only through
  // clear.
  const [isAsking, setIsAsking] = useState(false);

  // Takes an unknown because a promise can be rejected with any value; the template string turns
  // it into text. The details go to the log, while the user sees one general message for both
  // actions.
  const fail = (error: unknown): void => {
    LoggerUtils.error(`[LogSettings] ${error}`);
    ToastActionCreator.displayToast(
      text('MessageBox_LogFailed', 'The log file cannot be opened. Try again.'),
      undefined,
      'error',
    );
  };
  function clear(): void {
    // The question closes before the clearing starts, so it does not stay open while the promise
    // is pending or after it fails. A failure then shows as a toast, and a success shows nothing
    // here.
    setIsAsking(false);
    LoggerUtils.clearLogFile().catch(fail);
  }
  return (
    <section className="log-settings" aria-labelledby={titleId}>
      {onRetentionChange && (
        <Textbox
          name="log-retention-setting"
          label={text('Label_LogRetentionPeriodDays', 'Log retention period (Days)')}
          type="number"
          value={retention}
          hasInnerSpinButtons
          maxLength={2}
          minValue={retention ? LOG_RETENTION_MIN : undefined} // an emptied box changes nothing
          maxValue={LOG_RETENTION_MAX}
          allowNegative={false}
          allowDecimal={false}
          onValueChange={onRetentionChange}
        />
      )}
      <h2 id={titleId}>{text('Label_ApplicationLogSettings', 'Application log settings')}</h2>
      <SwitchToggle
        label={text('Label_IncludeDebugAndTraceLogs', 'Include debug and trace logs')}
        isOn={isTrace}
        onChange={onTraceChange}
      />
      <div className="log-buttons">
        <button
          type="button"
          className="btn-tertiary"
          onClick={() => LoggerUtils.downloadLogFile().catch(fail)}
        >
          <Icon source="#icon-download" />
          {text('Label_DownloadLog', 'Download Log')}
        </button>
        <button type="button" className="btn-tertiary" onClick={() => setIsAsking(true)}>
          <Icon source="#icon-bullet-list-cancel" />
          {text('Label_ClearLog', 'Clear Log')}
        </button>
      </div>
      {onRetentionChange && (
        <p className="note">
          {text(
            'Label_DownloadLogNote',
            'Latest 1500 log lines or 20MB file size (estimated) will be downloaded.',
          )}
        </p>
      )}
      {isAsking && (
        <ConfirmDialog
          name="showClearLogsDialog"
          title={text('Label_ConfirmationTitle', 'Confirmation')}
          message={text(
            'MessageBox_ClearLogFile',
            'Are you sure you want to clear the contents of the log file?',
          )}
          primaryButtonText={text('Button_Yes', 'YES')}
          secondaryButtonText={text('Button_No', 'NO')}
          isDeletion
          onPrimaryButtonClick={clear}
          onConfirmDialogClose={() => setIsAsking(false)}
        />
      )}
    </section>
  );
}
