import type { CrmUser, UserContext } from '../common/records/session';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What users of a kind may do with the records of a table. */
export interface EntityPermission {
  readonly TableID: string;
  readonly [rights: string]: unknown;
}

const signInOnly = { mode: 'ONLY_FROM_NETWORK', persistInCache: false } as const;
const contextRequest = (loginName: string) =>
  ({
    type: 'POST',
    urlResource: `/CRMUser/CreateUserContextFromLoginName?LoginName=${encodeURIComponent(loginName)}`,
    headers: { 'Content-Type': 'application/json', Accept: 'application/json' },
    zelk: signInOnly,
  }) as const;

export const CrmUserService = {
  getCrmUser: (crmUserId: string): Promise<CrmUser> =>
    WebAPIExecutor.getRequest({
      urlResource: `/CRMUser/Get?CRMUserID=${encodeURIComponent(crmUserId)}`,
    }),

  /** Tries these credentials at that server; nobody is signed in by it. */
  getCrmUserContext: (
    loginName: string,
    authorization: string,
    endpointUrl: string,
    timeout?: number,
  ): Promise<UserContext> =>
    WebAPIExecutor.getRawRequest({
      ...contextRequest(loginName),
      endpointUrl,
      headers: { ...contextRequest(loginName).headers, Authorization: authorization },
      ...(timeout && { timeout }),
    }),
  /** Of the user who is signed in. */
  renewCrmUserContext: (loginName: string): Promise<UserContext> =>
    WebAPIExecutor.getRequest(contextRequest(loginName)),

  /** null: there is no such user. */
  getCrmUserId: (loginName: string): Promise<string | null> =>
    WebAPIExecutor.getRequest({
      urlResource: '/CRMUser/GetCRMUserID',
      data: { LoginName: loginName },
      dataType: '*',
      zelk: signInOnly,
    }),

  getEntityPermissionForUser: (crmUserId: string): Promise<readonly EntityPermission[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/CRMUser/EntityPermissionsForUser',
      data: { CRMUserID: crmUserId },
    }),
  getCrmUserList: (): Promise<readonly CrmUser[]> =>
    WebAPIExecutor.getRequest({ urlResource: '/CRMUser/GetCRMUserList' }),
  /** The user's picture. */
  getCrmUserImage: (crmUserId: string): Promise<unknown> =>
    WebAPIExecutor.getRequest({
      urlResource: '/CRMUserImage/GetCRMUserImage',
      data: { CRMUserID: crmUserId },
    }),
};
