/*
 * Sends actions to the application's stores and checks the state or the events that follow. The
 * stores are shared modules and keep their state between tests, so a test that relies on an
 * untouched store has to run before the ones that fill it. Where a store announces its result, the
 * test adds its listener before dispatching; otherwise it reads the getters straight after.
 */
import { expect, it, vi } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from '../common/facts/features';
import type { ServiceAssignmentReportedTime } from '../common/records/transactions';
import { ApplicationStore } from './ApplicationStore';
import { BaseDataLoadingStore } from './BaseDataLoadingStore';
import { CRMUserStore } from './CRMUserStore';
import { EquipmentServiceHistoryStore } from './EquipmentServiceHistoryStore';
import { FeatureStore } from './FeatureStore';
import { InspectionTaskStore } from './InspectionTaskStore';
import { SalesPersonResponsibleStore } from './SalesPersonResponsibleStore';
import { ServiceAssignmentReportedTimeStore } from './ServiceAssignmentReportedTimeStore';
import { SigninStore } from './SigninStore';

it('features of the other application are off', () => {
  const featureList = (['ExtendLocaleSelection', 'DeviceRegionalSettings'] as const).map((FeatureID) => ({
    FeatureID,
    Enabled: true,
  }));
  const enabled = () => featureList.map(({ FeatureID }) => IsFeatureEnabled(FeatureID));
  // Holds only while nothing has initialized the application, so no earlier test may dispatch that
  // action.
  expect(ApplicationStore.applicationId).toBeUndefined();
  dispatch('APPLICATION_INITIALIZED', { initialized: true, applicationId: 'HUX', formFactor: '2' });
  dispatch('GET_FEATURE_LIST_SUCCESS', { featureList });
  // Both features arrive as enabled, so the one that is off can only be off because of the
  // application ID. The second round swaps the ID and expects the opposite result from the same
  // list.
  expect(enabled()).toEqual([true, false]);
  dispatch('APPLICATION_INITIALIZED', { initialized: true, applicationId: 'VOKL', formFactor: '2' });
  dispatch('GET_FEATURE_LIST_SUCCESS', { featureList });
  expect(enabled()).toEqual([false, true]);
  dispatch('GET_FEATURE_LIST_FAILED');
  expect(FeatureStore.featureList).toEqual([]);
});

it('a failed sign-in leaves nobody signed in and says why', () => {
  const failed = vi.fn();
  SigninStore.addListener('SIGNIN_FAILED', failed);
  const user = { PrimaryKey: 'u', LoginName: '', FirstName: '', Surname: '', LanguageID: '', FacilityID: '' };
  const userContext = { User: '', LoginName: '', UserLanguage: '' };
  dispatch('SIGNIN_DONE', { user, authToken: 'Basic x', userContext });
  expect(SigninStore.getCurrentUser()).toEqual({ user, authToken: 'Basic x' });
  // Follows a successful sign-in on purpose: it shows that a failure also removes the user who was
  // there before.
  dispatch('SIGNIN_FAILED', { error: '401 Unauthorized' });
  expect(SigninStore.isSignedIn()).toBe(false);
  expect(failed).toHaveBeenCalledWith('401 Unauthorized');
  // A bare "401" is replaced by a readable sentence, while the longer text above reaches the
  // listener unchanged.
  dispatch('SIGNIN_FAILED', { error: '401' });
  expect(failed).toHaveBeenLastCalledWith('Incorrect username or password');
});

it('users who have left are not offered', () => {
  // The flag counts as a number and as text alike; null and a missing flag both mean that the user
  // is still active, which leaves c and d.
  dispatch('FETCH_CRM_USER_LIST_DONE', {
    a: { Inactive: 1 },
    b: { Inactive: '1' },
    c: { Inactive: null },
    d: {},
  });
  expect(CRMUserStore.getCRMUserList()).toHaveLength(2);
});

it('the load of base data tells its tables, and a failure until the next one begins', () => {
  const table = (DownloadedFiles: number, FilesRemaining: number) => ({
    info: { TableName: 'Code', DownloadedFiles, FilesRemaining },
  });
  dispatch('FETCH_BASE_DATA');
  dispatch('STATIC_DATA_FILE_STARTED', table(-1, -1));
  // The same table is announced twice and must still give one entry, since matching against an
  // array also compares its length.
  dispatch('STATIC_DATA_FILE_STARTED', table(-1, -1));
  dispatch('STATIC_DATA_FILE_DONE', table(1, 1));
  expect(BaseDataLoadingStore.getDownloadInfo()).toMatchObject([{ FilesRemaining: 1, done: false }]);
  // A table is done when no files remain: one left gives false above, zero gives true here.
  dispatch('STATIC_DATA_FILE_DONE', table(2, 0));
  expect(BaseDataLoadingStore.getDownloadInfo()).toMatchObject([{ DownloadedFiles: 2, done: true }]);
  expect(BaseDataLoadingStore.getDownloadedEntities()).toEqual(['Code']);

  dispatch('FETCH_BASE_DATA_FAILED', { error: new Error('The disk is full') });
  expect(BaseDataLoadingStore.getError()).toBe('The disk is full');
  // A failure does not end the fetching state; the error stays until the next load begins, here as
  // a delta.
  expect(BaseDataLoadingStore.isFetchingData()).toBe(true);
  dispatch('FETCH_BASE_DATA_AS_DELTA');
  expect(BaseDataLoadingStore.getError()).toBeNull();
  expect(BaseDataLoadingStore.isDeltaUpdate()).toBe(true);
});

it('an empty page of people is asked for again, and a new search starts anew', () => {
  const person = { FullName: 'A B', Identifier: 'AB', crmuser_FirstName: 'A', crmuser_Surname: 'B' };
  dispatch('FETCH_SALESPERSON_LIST_SUCCESS', [person]);
  dispatch('FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS', [person]);
  // The page number goes from 1 to 2 with the first further page and stays at 2 after the empty
  // one, so the same page is requested again. The rows found so far are kept.
  dispatch('FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS', []);
  expect(SalesPersonResponsibleStore.getPageNumber()).toBe(2);
  expect(SalesPersonResponsibleStore.getSearchResult()).toHaveLength(2);
  // Both kinds of search share one result and one page number, so this list replaces the two rows
  // instead of adding to them.
  dispatch('FETCH_RESPONSIBLE_LIST_SUCCESS', [person]);
  expect(SalesPersonResponsibleStore.getPageNumber()).toBe(1);
  expect(SalesPersonResponsibleStore.getSearchResult()).toHaveLength(1);
});

// Assignment a has an open report of type 31, yet it is found neither without a type nor by asking
// for 31. Its reports of type 32 are finished or deleted, so asking for 32 gives nothing either.
it.each([
  ['a', undefined, 'travelling'],
  ['a', 32, undefined],
  ['a', 31, undefined],
  ['b', 32, 'working'],
  ['c', undefined, undefined],
] as const)('the open time report of assignment %s, line type %s: %s', (assignment, lineType, expected) => {
  // A report is open when it has no finish date, and status 99 rules it out even then.
  const report = (
    PrimaryKey: string,
    ServiceAssignmentID: string,
    TimeReportLineType: number,
    end?: number,
    Status?: number,
  ) =>
    ({
      PrimaryKey,
      ServiceAssignmentID,
      TimeReportLineType,
      ActualFinishDATE: end,
      Status,
    }) as ServiceAssignmentReportedTime;
  dispatch('FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS', [
    report('hours', 'a', 31),
    report('finished', 'a', 32, 1),
    report('deleted', 'a', 32, undefined, 99),
    report('travelling', 'a', 42),
    report('working', 'b', 32),
  ]);
  const open = ServiceAssignmentReportedTimeStore.getIncompleteTimeReportFromStore(assignment, lineType);
  expect(open?.PrimaryKey).toBe(expected);
});

it('the history is sorted by date and label; a search keeps that order', () => {
  const shown: string[][] = [];
  EquipmentServiceHistoryStore.addChangeListener(({ data }) => {
    if (Array.isArray(data)) shown.push(data.map((entry) => entry.PrimaryKey));
  });
  // Two entries share the date 5, so their labels decide. These compare as text, which puts 100-20
  // before 100-3, and the entry without a date counts as the earliest.
  dispatch('LIST_BY_EQUIPMENTID_SUCCESS', [
    { PrimaryKey: '3', OrderDATE: 5, OrderNumber: '100', OperationNumber: '3' },
    {
      PrimaryKey: '20',
      EquipmentID: 'ab',
      OrderDATE: 5,
      OrderNumber: '100',
      OperationNumber: '20',
      MappedHistoryData: { Service: { StringKey: '', Value: 'Pump overhaul' } },
    },
    { PrimaryKey: 'old', OrderNumber: '7' },
  ]);
  dispatch('SORT_LIST', false);
  dispatch('SORT_LIST', true);
  dispatch('SEARCH_LIST', '100-');
  dispatch('SEARCH_LIST', 'PUMP');
  // The first list shown comes from the fetch itself and is skipped. The other four belong to the
  // two sorts and the two searches, the last of which finds "Pump overhaul" whatever the case.
  expect(shown.slice(1)).toEqual([['old', '20', '3'], ['3', '20', 'old'], ['3', '20'], ['20']]);
  expect(EquipmentServiceHistoryStore.equipmentID).toBe('AB');
});

it('an inspection task that is as before has neither an edit nor an error', () => {
  const place = { primaryKey: 't', serviceAssignmentElementID: 'e', resultIdentity: 'r', sequenceNumber: 1 };
  dispatch('ON_INSPECTION_ITEM_CHANGED', { ...place, reportValue: 'x', error: { message: 'No number' } });
  expect(InspectionTaskStore.getChangedInspectionItems()).toEqual({ t: 'x' });
  expect(InspectionTaskStore.getError()).toMatchObject({ key: 't' });
  // The same place without a value or an error means that the task is back to its former state, so
  // the edit, its element ID and the error must all go.
  dispatch('ON_INSPECTION_ITEM_CHANGED', place);
  expect(InspectionTaskStore.getChangedInspectionItems()).toEqual({});
  expect(InspectionTaskStore.getServiceAssignmentElementID()).toEqual({});
  expect(InspectionTaskStore.getError()).toBeNull();
});
