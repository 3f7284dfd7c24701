import './FaultNotice.css';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { FieldHelperMessage } from './FieldHelperMessage';

const loggedLines = new Set<string>();

/** Logs a fault of a definition once in a run of the app: every record that is drawn by it has the same one. */
export function logFault(line: string): void {
  if (!loggedLines.has(line)) LoggerUtils.warn(line);
  loggedLines.add(line);
}

/** One line above a form or list whose definition has faults; a tap lists them for whoever is asked to mend them. */
export function FaultNotice({ message, faults }: { message: string; faults: readonly string[] }) {
  if (!faults.length) return null;
  return (
    <details className="definition-faults">
      <summary>
        <FieldHelperMessage type="warn" message={message} />
      </summary>
      <ul className="note">
        {faults.map((fault) => (
          <li key={fault}>{fault}</li>
        ))}
      </ul>
    </details>
  );
}
