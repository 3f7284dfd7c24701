/*
 * Answers the app's questions about one customer with rows picked by AccountID. One helper builds
 * the handlers for contacts and addresses; the remaining routes give fixed empty answers.
 */
import type { Call, Resources } from '../Demo';
import { requiredParameter } from '../http/input';

/** The lists of a customer's account. The demo has no business areas, activities or subscriptions. */
export const accounts: Resources = (server, { store }) => {
  // The id's name in the address differs between routes, but it is matched against AccountID in
  // either case: GeneralObjectID=7 finds the rows whose AccountID is 7.
  const ofAccount = (table: string, idName: string) => (c: Call) =>
    c.json(store.table(table).where({ AccountID: requiredParameter(c, idName) }));

  server.get('/Account/GetAccountContactList', ofAccount('Contact', 'AccountID'));
  server.get('/AccountAddress/GetMain', ofAccount('AccountAddress', 'AccountID'));
  server.get(
    '/relAccountAddressGeneralObject/GetAccountAddressListGeneralObject',
    ofAccount('AccountAddress', 'GeneralObjectID'),
  );
  server.on('GET', ['/Account/GetAccountBusinessAreaList', '/Account/GetActivityList'], (c) => c.json([]));
  server.get('/EntitySubscription/GetFollowedEntity', (c) => c.json({}));
};
