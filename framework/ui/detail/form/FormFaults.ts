import { DetailStore } from '../../../stores/DetailStore';
import { Followable } from '../../kit/follow';
import { logFault } from '../../kit/notices/FaultNotice';

/** What is wrong with the definition of the open form, each fault once. */
export class FormFaults extends Followable {
  list: readonly string[] = [];

  readonly report = (fault: string): void => {
    if (this.list.includes(fault)) return;
    logFault(`[Detail] The form of ${DetailStore.getMainTableName()}: ${fault}`);
    this.list = [...this.list, fault];
    this.changed();
  };
}
