import {
  getElementNumberViaWorkCenterAsPromise,
  getInspectionTaskViaWorkCenterAsPromise,
} from '../workCenterData';
import type { Operation } from './recordsToSend';

/** Reads what an operation takes from its work centre: the number of its element, and its inspection tasks. */
export async function workCenterOf({ assignment }: Operation) {
  const id = String(assignment.ServiceCenterID ?? '');
  const [elementNumber, tasks] = await Promise.all([
    getElementNumberViaWorkCenterAsPromise(id),
    getInspectionTaskViaWorkCenterAsPromise(id),
  ]);
  return { elementNumber, tasks };
}
