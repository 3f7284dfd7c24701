/*
 * Checks the answers of Security and childListPermission against the real PrefetchStore, which is
 * filled by dispatching the same actions that a load ends with. The cases of the table each set
 * the grants and then ask one question. Store and feature list are shared by the whole file, so a
 * test has to set what it relies on.
 */
import { HuxTableIDs, TableIDs } from 'tavrin-common/common/constants';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { features } from 'tavrin-common/common/facts/features';
import { expect, it } from 'vitest';
import type { EntityPermission } from './PrefetchStore';
import { childListPermission, Security } from './Security';

const {
  KEY_MAINTABLE_ACCOUNT: ACCOUNT,
  KEY_MAINTABLE_CONTACT: CONTACT,
  KEY_MAINTABLE_CONTACTNOTEBOOK: CONTACT_NOTEBOOK,
  KEY_MAINTABLE_OPPORTUNITY: OPPORTUNITY,
  KEY_MAINTABLE_OPPORTUNITYPRODUCTCOMPETITOR: COMPETING_PRODUCT,
  KEY_MAINTABLE_OPPORTUNITYSHARE: OPPORTUNITY_SHARE,
} = HuxTableIDs;
/**
 * Replaces the whole list, so nothing granted by an earlier case is left. Without arguments the
 * list is empty, not null.
 */
const grant = (...permissions: EntityPermission[]) => dispatch('FETCH_ENTITY_PERMISSION_DONE', permissions);

// In the first case the code '65' is 64 + 1, Append and Read. The table gives Read (1) at one
// level and Create (8) at another, and its lower-case id still matches.
it.each<[what: string, granted: EntityPermission[], isAllowed: () => boolean, answer: boolean]>([
  [
    'read and create come from two levels',
    [{ TableID: OPPORTUNITY.toLowerCase(), OrganizationRights: 1, UserRights: 8 }],
    () => Security.canCreate('65', OPPORTUNITY),
    true,
  ],
  [
    'of two entries the later one counts',
    [
      { TableID: OPPORTUNITY, UserRights: 127 },
      { TableID: OPPORTUNITY, UserRights: 1 },
    ],
    () => Security.canCreate(127, OPPORTUNITY),
    false,
  ],
  ['a table without rights', [], () => Security.canWrite(127, TableIDs.ServiceAssignment), false],
  [
    'no code of its own',
    [{ TableID: ACCOUNT, UserRights: 127 }],
    () => Security.canWrite('null', ACCOUNT),
    false,
  ],
  [
    'a contact is deleted with the rights of its customer',
    [{ TableID: ACCOUNT, UserRights: 3 }],
    () => Security.canDelete(0, CONTACT, 3),
    true,
  ],
  [
    'part of an opportunity is deleted as the opportunity is',
    [{ TableID: OPPORTUNITY, UserRights: 5 }],
    () => Security.canDelete(5, COMPETING_PRODUCT, null),
    true,
  ],
  [
    'sharing also creates an entry of the share table',
    [{ TableID: OPPORTUNITY, UserRights: 127 }],
    () => Security.canShare(127, OPPORTUNITY),
    false,
  ],
  [
    'sharing, with it',
    [
      { TableID: OPPORTUNITY, UserRights: 127 },
      { TableID: OPPORTUNITY_SHARE, UserRights: 8 },
    ],
    () => Security.canShare(127, OPPORTUNITY),
    true,
  ],
  [
    'notes of a new contact',
    [
      { TableID: ACCOUNT, UserRights: 64 },
      { TableID: CONTACT_NOTEBOOK, UserRights: 8 },
    ],
    () => Security.canCreateNotebook(null, CONTACT, null, true),
    true,
  ],
])('%s', (_, granted, isAllowed, answer) => {
  // The question is a function because the rows are built before any test runs; it must be asked
  // after the grant.
  grant(...granted);
  expect(isAllowed()).toBe(answer);
});

// The first expectation shows that the grant was in force, so the later refusal can only come from
// the failed load.
it('rights that could not be read are none', () => {
  grant({ TableID: ACCOUNT, UserRights: 127 });
  expect(Security.canWrite(127, ACCOUNT)).toBe(true);
  dispatch('FETCH_ENTITY_PERMISSION_FAILED', { error: new Error('offline') });
  expect(Security.canWrite(127, ACCOUNT)).toBe(false);
});

it('time reports are added only where the server allows their richer form', () => {
  const list = { FilterGroupID: 'f', MainTableID: TableIDs.ServiceAssignmentReportedTime };
  // The filter group 'f' comes back as the key 'F'. An empty object, as for service lines, means
  // that the list has no entry.
  expect(childListPermission(list, 127)).toEqual({ F: { canCreate: false } });
  expect(childListPermission({ ...list, MainTableID: TableIDs.ServiceLine }, 127)).toEqual({});
  // From here on the feature is on, so the same list that was refused above gets no entry any
  // more.
  features.list = [{ FeatureID: 'EnhancedTimeReporting', Enabled: true }];
  expect(childListPermission(list, 127)).toEqual({});
});
