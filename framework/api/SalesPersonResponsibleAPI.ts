import { SalesPersonResponsibleType } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { containsText } from '../common/utils/containsText';
import { StringUtils } from '../common/utils/StringUtils';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import type { PersonRow } from '../stores/SalesPersonResponsibleStore';

/** The parts of a user's full name, as SQL. */
const getFullNameFormat = (): string[] => ['CRMUser.FirstName', "' '", 'CRMUser.Surname'];
/** The SQL for a user's full name, also of one who has only one name. */
const FULL_NAME = `trim(${getFullNameFormat()
  .map((part) => `ifnull(${part}, '')`)
  .join(' || ')})`;

/** The column by which a field of that kind keeps its user. */
const identifierOf = (kind: SalesPersonResponsibleType): string =>
  kind === SalesPersonResponsibleType.SALESPERSON ? 'CRMUser.SalesPersonIdentifier' : 'CRMUser.UserAlias';

/** A page of the active users, by identifier; the text may stand in the name or in the identifier. */
async function fetchCRMUserList(
  kind: SalesPersonResponsibleType,
  searchText: string | null | undefined,
  pageNumber: number,
  pageSize: number,
): Promise<readonly PersonRow[]> {
  const identifier = identifierOf(kind);
  const text = StringUtils.isNullOrEmptyOrNULLStringWithTrim(searchText) ? '' : String(searchText);
  const [inName, pattern] = containsText(FULL_NAME, text);
  const [inIdentifier] = containsText(identifier, text);
  return BaseDataDbService.query<PersonRow>(
    `SELECT DISTINCT ${FULL_NAME} AS FullName, ${identifier} AS Identifier,
        CRMUser.FirstName AS crmuser_FirstName, CRMUser.Surname AS crmuser_Surname
      FROM CRMUser
      WHERE ${FULL_NAME} > '' AND ${identifier} > '' AND CRMUser.Inactive = 0
        AND (${inName} OR ${inIdentifier})
      ORDER BY ${identifier} COLLATE NOCASE LIMIT ? OFFSET ?`,
    [pattern, pattern, pageSize, (pageNumber - 1) * pageSize],
  );
}

/** Reads a user's full name, also of a user who has left. undefined: nobody has this identifier. */
async function fetchCRMuserFullName(
  kind: SalesPersonResponsibleType,
  identifier: string,
): Promise<{ readonly FullName: string; readonly Inactive: unknown } | undefined> {
  try {
    const [user] = await BaseDataDbService.query<{ FullName: string; Inactive: unknown }>(
      `SELECT ${FULL_NAME} AS FullName, CRMUser.Inactive AS Inactive FROM CRMUser
        WHERE ${identifierOf(kind)} = ? COLLATE NOCASE`,
      [identifier],
    );
    return user;
  } catch (error) {
    LoggerUtils.error(`[SalesPersonResponsibleAPI - fetchCRMuserFullName] ${error}`);
    return undefined;
  }
}

const { SALESPERSON, RESPONSIBLE } = SalesPersonResponsibleType;

/** Users to choose as salesperson or as responsible. */
export const SalesPersonResponsibleAPI = {
  fetchSalesPerson: (searchText = '', pageNumber = 1, pageSize = 10) =>
    fetchCRMUserList(SALESPERSON, searchText, pageNumber, pageSize),
  fetchResponsible: (searchText = '', pageNumber = 1, pageSize = 10) =>
    fetchCRMUserList(RESPONSIBLE, searchText, pageNumber, pageSize),
  fetchSalespersonFullName: (identifier: string) => fetchCRMuserFullName(SALESPERSON, identifier),
  fetchResponsibleFullName: (identifier: string) => fetchCRMuserFullName(RESPONSIBLE, identifier),

  // This app uses nothing of what follows.
  getFullNameFormat,
};
