import { announce } from 'tavrin-common/actions/announce';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { CrmUserService } from 'tavrin-common/services/CrmUserService';
import './PrefetchStore'; // it has to be there when the answer comes

export const PrefetchActionCreator = {
  /** What the user may do with the records of each table. */
  getEntityPermissionForUser: (crmUserId: string): Promise<void> =>
    announce(
      'PrefetchActionCreator - getEntityPermissionForUser',
      () => CrmUserService.getEntityPermissionForUser(crmUserId),
      (permissions) => dispatch('FETCH_ENTITY_PERMISSION_DONE', permissions),
      (error) => dispatch('FETCH_ENTITY_PERMISSION_FAILED', { error }),
    ),
};
