/*
 * Tells the app who its user is, what that user may do with each table, and which colleagues there
 * are. The user comes from c.var.user, which must be set before these handlers run; the rights
 * come from the switchboard and the people from CRMUser.
 */
import type { Resources } from '../Demo';
import { parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';

export const users: Resources = (server, { store, switchboard }) => {
  const people = () => store.table('CRMUser');

  /** The context is always that of the user who signed the request; the name only has to agree. */
  server.post('/CRMUser/CreateUserContextFromLoginName', (c) => {
    const { user } = c.var;
    // Whatever follows an @ is dropped and the rest lower-cased, so 'TECH@site' is compared as
    // 'tech'. The stored LoginName is compared as it is, so it must be in lower case.
    const [name = ''] = (parameter(c, 'LoginName') ?? String(user.LoginName)).split('@');
    if (name.toLowerCase() !== user.LoginName) throw new Refusal(401, 'Signed by another user');
    return c.json({ User: user.PrimaryKey, LoginName: user.LoginName, UserLanguage: user.LanguageID });
  });

  server.get('/CRMUser/EntityPermissionsForUser', (c) =>
    c.json(
      store.tables().map(({ definition }) => {
        // The switchboard knows one code per table, so all four scopes carry the same rights.
        const rights = switchboard.securityCode(definition.name);
        return {
          TableID: definition.id,
          OrganizationRights: rights,
          OrganizationUnitChildRights: rights,
          OroganizationUserRights: rights,
          UserRights: rights,
        };
      }),
    ),
  );

  server.get('/CRMUser/TechniciansInOwnOrgAndChildUnit', (c) =>
    c.json(
      people()
        .where({ FacilityID: c.var.user.FacilityID })
        .map(({ PrimaryKey, FirstName, Surname, WarehouseID }) => ({
          CRMUserID: PrimaryKey,
          FirstName,
          Surname,
          WarehouseID,
        })),
    ),
  );

  server.get('/CRMUser/GetCRMUserID', (c) => {
    // Lower-cased like the name above, to match the stored form. An unknown name is answered with
    // null and not with a 404.
    const [user] = people().where({ LoginName: requiredParameter(c, 'LoginName').toLowerCase() });
    return c.json(user?.PrimaryKey ?? null);
  });
  server.get('/CRMUser/GetCRMUserList', (c) => c.json(people().all()));
  server.get('/Language/GetUserLanguage', (c) => c.json({ Name: 'English' }));
};
