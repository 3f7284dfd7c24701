import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { ServiceCategory } from '../../base/AppConstants';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';

/** Says whether the assignment's service is on a position or an equipment of a plant site, where that is switched on. */
export function siteServiceOf(summary: AssignmentSummary): 'position' | 'equipment' | undefined {
  const category = ParseUtils.parseInt(summary.Service_ServiceCategory);
  if (category === ServiceCategory.Position && IsFeatureEnabled('DispatchPositionBasedServicesInVokl'))
    return 'position';
  if (category === ServiceCategory.Equipment && IsFeatureEnabled('DispatchEquipmentBasedServicesInVokl'))
    return 'equipment';
  return undefined;
}
