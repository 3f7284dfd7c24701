/*
 * Turns the model's state into the props of the form and leads what the form reports back to the
 * model. The kind of body decides first: nothing, the remove and install container, or the general
 * form with a few props of that kind laid over the common ones. The form also gets a text saying
 * what its entries are for, built from the route, the batch and the stored parameters.
 */
import { useMemo } from 'react';
import { addsOperation } from 'tavrin-common/api/ServiceAssignmentDefaultValues';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { OpportunityNumberSettingsStore } from 'tavrin-common/stores/OpportunityNumberSettingsStore';
import { Detail } from 'tavrin-common/ui/detail/Detail';
import type { DetailProps } from 'tavrin-common/ui/detail/detailProps';
import type { FormPermissions } from 'tavrin-common/ui/detail/formTypes';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { AsBuiltRemoveInstallContainer } from '../asbuilt/AsBuiltRemoveInstallContainer';
import { childListPermission, type SecurityCode } from '../base/access/Security';
import { tell } from '../base/dialogs/ask';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { StatusFlowLocalStorage } from '../base/state/StatusFlowLocalStorage';
import { BatchFormStore } from '../selection/BatchFormStore';
import { isBatch } from './batchTab';
import { type Body, isFromBaseData, offersDraft } from './composition';
import type { DetailModel } from './DetailModel';
import { takesNewRecord } from './editMode';
import { wayToOrder } from './notices/orderOffline';
import { proposedOrderText } from './notices/proposedOrder';
import { lockText, refusalText } from './OpenRecord';
import { takesEntriesOf } from './records/addItem';
import { openLinkedRecord } from './records/openChildRecord';
import { refuseChosenType } from './save/admitStartStop';

const PERMISSIONS: FormPermissions = {
  // A list that takes no new record is refused creation here, under its group id in upper case;
  // for any other list the security code of its owner decides.
  childFilterPermission: (layout, owner) =>
    takesNewRecord(layout)
      ? childListPermission(layout, owner?.SecurityCode as SecurityCode)
      : { [layout.FilterGroupID.toUpperCase()]: { canCreate: false } },
  invitesTo: takesEntriesOf,
};
/** The server gives an opportunity its number. */
const NUMBER_IS_GIVEN = { 'Opportunity.OpportunityNumber': true };

/**
 * What is typed into a form for several jobs is for these jobs. A new record is one of its list, for the open job or for
 * what the screen before was about; any other record speaks for itself.
 */
function purposeOf(route: DetailRoute): string | null {
  const { rowLink, primaryKey } = route;
  // This comes before the test for a key, so a batch form is tied to its jobs even when the route
  // names a record.
  if (isBatch(route) && !route.isFromTransaction) {
    const jobs = BatchFormStore.serviceAssignmentDetails.map((job) => job.ServiceAssignmentID);
    // Sorted, so that the same jobs picked in another order give the same text: B then A and A
    // then B both end in "A,B".
    return [rowLink, ...jobs.toSorted()].join();
  }
  if (primaryKey) return null;
  // P0 alone stands for what the record belongs to, if it is set; else the values of all other
  // parameters do. With P0 "J1" and P1 "X" the text ends in "J1", without P0 in "X". P8 is left
  // out, so a change of it alone makes no other purpose.
  const { P0, P8: _today, ...others } = ParamLocalStorage.getAllParams();
  return [rowLink, ...(P0 ? [P0] : Object.values(others))].join();
}

/** The form of the record that the screen shows. */
export function DetailBody({ model, body }: { model: DetailModel; body: Body }) {
  // Read when the body is first drawn and kept across later renders; a status list stored
  // meanwhile is not picked up by this one.
  const statusList = useMemo(StatusFlowLocalStorage.getStatusNames, []);
  const isServerUsable = useIsServerUsable();
  const { route, record } = model;
  const { shown, form, wantedFields, panel, isEditMode, isLoading, earliestStart } = model.state;
  const reports = {
    // Only "saveAsCache" goes to the model's save; every other action uploads.
    onSave: (action) => (action === 'saveAsCache' ? model.save() : model.upload()),
    displayErrorMsg: (message) => void tell(message),
    // The result is returned to the form, not just acted on, so keep this an expression.
    onValueChangeListener: (_, column, value) => refuseChosenType(model.record, column, value),
    onGroupChanged: ({ isActiveTabFieldsAllReadOnly: areFieldsReadOnly, ...fields }) =>
      model.tabChanged({ areFieldsReadOnly, ...fields }),
  } satisfies DetailProps;
  // The early returns stand below the hooks, which React needs to run in the same order at each
  // render, whatever the body is.
  if (body === 'none') return <div className="record" />;
  if (body === 'removeInstall')
    return <AsBuiltRemoveInstallContainer {...reports} onLeave={() => model.leave()} />;

  // With entries in an editable list or inspection tasks, saving to the cache is allowed only
  // while the record has a status change waiting. Without a record it is not allowed either.
  const showsEntries = form.editableListRowLink !== undefined || form.list === 'inspection';
  // Spread last into the form, so these win over the common props: a transaction is in edit mode
  // whatever the model says. A body without an entry here adds nothing.
  const ofBody: Partial<Record<Body, DetailProps>> = {
    assignment: { subTablePrimaryKey: shown.elementId, permissions: PERMISSIONS },
    transaction: { isEditMode: true },
    record: {
      permissions: PERMISSIONS,
      isFromGeneric: isFromBaseData(route, shown, isServerUsable),
      overrideDisabled: OpportunityNumberSettingsStore.isEnabled() ? NUMBER_IS_GIVEN : undefined,
      isSaveAsCacheShown: record && offersDraft(record),
      cacheStatus: DetailStore.getCacheStatus(),
      minDateValueAllowed: earliestStart,
    },
  };
  // As lock the form gets the first text that is not empty: the record's own lock goes before that
  // of a proposed order.
  return (
    <Detail
      {...reports}
      mainTableId={shown.mainTableId}
      primaryKey={shown.primaryKey}
      purpose={purposeOf(route)}
      rowLink={route.rowLink}
      isFromTransaction={route.isFromTransaction}
      orrexRequestTableId={route.orrexRequestTableId}
      transactionType={route.transactionType}
      wantedFields={wantedFields}
      wayWithoutList={addsOperation(route.rowLink) ? wayToOrder : undefined}
      isEditMode={isEditMode}
      refusal={record && refusalText(record)}
      lock={record && (lockText(record) || proposedOrderText(record))}
      isContainerLoading={isLoading}
      isSaveToCacheNotAllowed={showsEntries && !record?.waitingStatusChange}
      leftPanelLayout={panel.list?.Layout}
      leftPanelContent={panel.list?.Content}
      statusList={statusList}
      handleCancelButtonClick={() => void model.cancelEdit()}
      onListItemClick={(...row) => void model.openChild(...row)}
      onChildListItemClick={(tableId, key) => void openLinkedRecord(tableId, key)}
      onAddItemClick={(layout) => void model.addItem(layout)}
      {...ofBody[body]}
    />
  );
}
