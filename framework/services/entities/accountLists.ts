import type { EntityRecord } from '../../common/records/uploads';
import { WebAPIExecutor } from '../WebAPIExecutor';

type Records = readonly EntityRecord[];

const readList = (urlResource: string, accountId: string): Promise<Records> =>
  WebAPIExecutor.getList({ urlResource, data: { AccountID: accountId } });

/** The lists that belong to a customer's account. */
export const accountLists = {
  // This app uses nothing of what follows.
  getAccountBusinessAreaList: (accountId: string): Promise<Records> =>
    readList('/Account/GetAccountBusinessAreaList', accountId),
  fetchAccountContactList: async (accountId: string): Promise<{ accountId: string; data: Records }> => ({
    accountId,
    data: await readList('/Account/GetAccountContactList', accountId),
  }),
  fetchAccountActivityList: (accountId: string): Promise<Records> =>
    readList('/Account/GetActivityList', accountId),
  /** `isGeneralObject`: the id is not an account's, but that of another record that has addresses. */
  fetchAccountAddressList: (id: string, isGeneralObject = false): Promise<Records> =>
    isGeneralObject
      ? WebAPIExecutor.getList({
          urlResource: '/relAccountAddressGeneralObject/GetAccountAddressListGeneralObject',
          data: { GeneralObjectID: id },
        })
      : readList('/AccountAddress/GetMain', id),
};
