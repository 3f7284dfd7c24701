import './SafetyCheckNotebook.css';
import { useEffect, useState } from 'react';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { base64 } from 'tavrin-common/core/codec/base64';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ModalShell } from 'tavrin-common/ui/kit/dialogs/ModalShell';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { text } from 'tavrin-common/ui/kit/text';

export interface SafetyCheckNotebookProps {
  serviceAssignmentId: string;
  /** The key of the status time at which the check was made. */
  serviceAssignmentTimeID: string;
  onClose?: () => void;
}
interface Entry {
  readonly title: string;
  readonly lines: string;
}

const NO_BREAK_SPACE = '\u00a0';

/** Gives the entry, or the sentence that stands in its place. */
async function readEntry(assignmentId: string, timeId: string): Promise<Entry | string> {
  const outcome = await SafetyCheckActionCreator.fetchSafetyNotebookLog(assignmentId, timeId);
  const entry = outcome.ok ? outcome.result : undefined;
  if (!entry && !ZelkUtils.isServerUsable())
    return text('MessageBox_NoRecordsAvailableOffline', 'No records are downloaded for offline use.');
  if (!entry || StringUtils.isEmpty(entry)) return text('Label_NoRecordsFound', 'No records found.');
  return { title: entry.Block ?? '', lines: base64.read(entry.TextData ?? '') };
}

/** One entry of an assignment's log of safety checks, to be read. */
export function SafetyCheckNotebook({
  serviceAssignmentId,
  serviceAssignmentTimeID,
  onClose,
}: SafetyCheckNotebookProps) {
  const [found, setFound] = useState<Entry | string>();
  useEffect(() => {
    let isShown = true;
    void readEntry(serviceAssignmentId, serviceAssignmentTimeID).then((read) => isShown && setFound(read));
    return () => {
      isShown = false;
    };
  }, [serviceAssignmentId, serviceAssignmentTimeID]);

  const entry = typeof found === 'object' ? found : undefined;
  const name = entry?.title || text('Label_Safety_Check');
  return (
    <ModalShell label={name} onDismiss={onClose}>
      <div className="common-modal-content safety-check-notebook">
        <header className="common-modal-header">
          {entry?.title && <h1>{entry.title}</h1>}
          <IconButton source="#icon-close" label={text('Button_Close', 'Close')} onClick={onClose} />
        </header>
        <div className="common-modal-body-wrapper">
          {found === undefined && <BusyIndicator text={text('Label_Loading', 'Loading..')} />}
          {typeof found === 'string' && <h2>{found}</h2>}
          {entry && (
            <div className="field safety-note-text-lines">
              <textarea
                readOnly
                aria-label={name}
                value={entry.lines || NO_BREAK_SPACE}
                rows={entry.lines.split('\n').length + 1}
              />
            </div>
          )}
        </div>
      </div>
    </ModalShell>
  );
}
