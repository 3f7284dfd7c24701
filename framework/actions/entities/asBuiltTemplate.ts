/*
 * Works out starting values for the template of an installation or removal from the chosen
 * component, the settings and the current user. withAsBuiltDefaults takes the selection first and
 * returns a function for the template, which gathers the values through defaultsOf and fills the
 * gaps. Settings and transaction types are read only when that function runs; if no type is found
 * by then, the columns that depend on it are left out.
 */
import { AsBuiltTransactionCodes, ReferenceOrderCategory } from '../../common/constants';
import type { EntityRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { AsBuiltRemoveInstallStore, type AsBuiltSelection } from '../../stores/AsBuiltRemoveInstallStore';
import { SettingsStore } from '../../stores/SettingsStore';

/** Finds the kind of transaction that the settings name for an installation or a removal. */
export function defaultType(isInstall: boolean): EntityRecord | undefined {
  const code = SettingsStore.get(isInstall ? 'getDefaultTranTypeForInstall' : 'getDefaultTranTypeForRemoval');
  if (!code) return undefined;
  return AsBuiltRemoveInstallStore.getAsBuiltUpdTransTypeList()
    .flatMap(({ AsBuiltUpdTransType }) => AsBuiltUpdTransType ?? [])
    .find(({ AsBuiltUpdTransTypeCODE }) =>
      StringUtils.equalsIgnoreCase(String(AsBuiltUpdTransTypeCODE), code),
    );
}

function valuesOfType(type: EntityRecord, assignment: EntityRecord): EntityRecord {
  // A missing, unreadable or zero category counts as a work order. For another category the order
  // and line numbers stay empty, since the assignment's numbers belong to its work order.
  const category = Number(type.ReferenceOrderCategory) || ReferenceOrderCategory.WorkOrder;
  const isOfWorkOrder = category === ReferenceOrderCategory.WorkOrder;
  return {
    AsBuiltUpdTransTypeID: type.PrimaryKey,
    ReferenceOrderCategory: category,
    ReferenceOrderNumber: isOfWorkOrder ? assignment.OrderNumber : '',
    ReferenceOrderLineNumber: isOfWorkOrder ? assignment.ServiceAssignmentNumber : '',
    AsBuiltUpdTransReasonCODE: type.AsBuiltUpdTransReasonCODE,
    Status: type.Status,
  };
}

function defaultsOf(selection: AsBuiltSelection): EntityRecord {
  const { asBuiltStructure: structure, serviceAssignment: assignment } = selection;
  const isInstall = selection.transactionCode === AsBuiltTransactionCodes.Install;
  const kind = isInstall ? 'Install' : 'Removal';
  const type = defaultType(isInstall);
  // The kind becomes part of the column names: an installation fills InstallPosition, a removal
  // RemovalPosition.
  return {
    ...(type && valuesOfType(type, assignment)),
    WarehouseID: selection.warehouseID ?? '',
    ResponsibleCRMUserID: UserLocalStorage.getCrmUserId(),
    ServiceOrderHeadID: assignment.ServiceOrderHeadID,
    ServiceAssignmentID: assignment.ServiceAssignmentID ?? assignment.PrimaryKey,
    [`${kind}AsBuiltStructureID`]: structure.AsBuiltStructureID,
    [`${kind}MainEquipmentID`]: structure.MainEquipmentID,
    [`${kind}RegistrationNumber`]: selection.registrationNumber ?? '',
    [`${kind}NextEquipmentID`]: structure.EquipmentID,
    [`${kind}ComponentEquipmentID`]: structure.ComponentEquipmentID,
    [`${kind}Position`]: structure.Position,
  };
}

/** Fills the template of a removal or installation from the chosen component. What the server has filled in stays. */
export const withAsBuiltDefaults =
  (selection: AsBuiltSelection | null) =>
  (template: EntityRecord): EntityRecord => {
    const defaults = Object.entries(selection ? defaultsOf(selection) : {});
    // Anything falsy in the template counts as not filled in, so 0 and an empty text are replaced
    // as well. Undefined defaults are dropped, as they would overwrite such a value with nothing.
    const filled = defaults.filter(([column, value]) => !template[column] && value !== undefined);
    return { ...template, ...Object.fromEntries(filled) };
  };
