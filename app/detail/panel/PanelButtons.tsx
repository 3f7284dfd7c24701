/*
 * Decides which buttons stand under the panel, from the loaded assignment and the list row. The
 * plant site is worked out first, because it shuts out the button for the equipment's structure;
 * the two are never shown together. The safety check is judged apart from them and also affects
 * when the plant site is offered. With neither assignment nor list the row stays empty.
 */
import { StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { AsBuiltStructureButton } from '../../asbuilt/AsBuiltStructureButton';
import type { PlantSiteProps } from '../../asbuilt/plantsite/PlantSiteBrowser';
import { PlantSiteBrowserButton } from '../../asbuilt/plantsite/PlantSiteBrowserButton';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';
import { SafetyCheckButton } from '../../safety/SafetyCheckButton';
import { siteServiceOf } from '../assignment/siteServiceOf';
import type { DetailModel } from '../DetailModel';
import { rawText } from './panelFields';

/** The plant site on which the work is done; undefined where its browser does not apply. */
function plantSiteOf(summary: AssignmentSummary): PlantSiteProps | undefined {
  const service = siteServiceOf(summary);
  if (!service || !IsFeatureEnabled('DisplayPlantSiteBrowser')) return undefined;
  // For example, equipment number E7 and item number 12 give "E7 | 12". A missing number leaves
  // its side empty, but the divider stays.
  const equipment = `${summary.ServiceAssignment_EquipmentNumber ?? ''} | ${summary.itemNumber ?? ''}`;
  // A missing site or description becomes '-', while a missing position leaves the search string
  // empty.
  return {
    modelSite: String(summary.ModelSite_ModelSite ?? '-'),
    modelSiteDescription: String(summary.ModelSite_Description ?? '-'),
    searchString: service === 'equipment' ? equipment : String(summary.ModelSitePosition_Position ?? ''),
  };
}

/** The buttons under the panel's list: the equipment's structure or the plant site, and the safety check. */
export function PanelButtons({ model }: { model: DetailModel }) {
  const isOnline = useIsOnline();
  const { assignment, panel } = model.state;
  // Without a list each column reads as empty, which hides the structure button.
  const cell = (column: ColumnName): string => (panel.list ? rawText(panel.list, column) : '');
  // Undefined until the assignment is loaded, so the structure button may show first and then give
  // way to the plant site.
  const plantSite = assignment && plantSiteOf(assignment.summary);
  // Also the key of its button, so that another main equipment mounts a fresh button instead of
  // handing new props to the old one.
  const mainEquipmentID = cell('ServiceAssignment.MainEquipmentID');
  // The check must be unreported and the status at or beyond WorkStarted by number. While it is
  // due, the plant site's button stays even when the device is offline.
  const isSafetyCheckDue =
    assignment?.hasUnreportedSafetyCheck &&
    ParseUtils.parseInt(assignment.summary.statusInNumeric) >= StatusType.WorkStarted;
  return (
    <div className="button-row">
      {mainEquipmentID && !plantSite && (
        <AsBuiltStructureButton
          key={mainEquipmentID}
          mainEquipmentID={mainEquipmentID}
          equipmentSerialNumber={cell('ServiceAssignment.EquipmentSerialNumber')}
          equipmentProductNo={cell('Product.ProductNo')}
        />
      )}
      {plantSite && (isOnline || isSafetyCheckDue) && <PlantSiteBrowserButton {...plantSite} />}
      {isSafetyCheckDue && (
        <SafetyCheckButton
          job={{
            id: assignment.summary.serviceAssignmentID ?? '',
            description: cell('ServiceAssignment.Description'),
          }}
        />
      )}
    </div>
  );
}
