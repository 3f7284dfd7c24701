import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { DetailStore } from '../../../stores/DetailStore';
import { Followable } from '../../kit/follow';

/** The lines that this run of the app has logged: the next record of the same form adds none. */
const loggedLines = new Set<string>();

/** What is wrong with the definition of the open form, each fault once. */
export class FormFaults extends Followable {
  list: readonly string[] = [];

  readonly report = (fault: string): void => {
    if (this.list.includes(fault)) return;
    const line = `[Detail] The form of ${DetailStore.getMainTableName()}: ${fault}`;
    if (!loggedLines.has(line)) LoggerUtils.warn(line);
    loggedLines.add(line);
    this.list = [...this.list, fault];
    this.changed();
  };
}
