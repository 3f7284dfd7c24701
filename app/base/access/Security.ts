/*
 * Answers what the signed-in user may do by combining two bit sets: the code that came with a
 * record and the rights that PrefetchStore holds for its table. Some checks need both, some use
 * only one, and parts or attachments may be judged by another table or by the parent's code.
 * Nothing is kept here, so answers follow the store at once, and while it holds null the table
 * checks fail. The larger methods bundle single answers for a screen, while childListPermission
 * judges a list and also looks at the application and its features.
 */
import { ApplicationTypes, HuxTableIDs, huxShareTableId, TableIDs } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { isServerUsable } from 'tavrin-common/core/net/usableServer';
import { ApplicationStore } from 'tavrin-common/stores/ApplicationStore';
import {
  getEntityPermission,
  mayInTable,
  mayWith,
  type SecurityCode,
  userHasOrganisationRight,
  userHasRight,
} from './grants';
import { type Privilege, privilege } from './privilege';

export type { SecurityCode } from './grants';

export interface DocumentRights {
  add: boolean;
  update: boolean;
  delete: boolean;
  download: boolean;
}
export interface EntityRights
  extends Record<'Create' | 'Assign' | 'Share' | 'Delete' | 'Write' | 'Append' | 'Follow', boolean> {
  /** false: a table without documents */
  Document: DocumentRights | false;
}

const { Read, Write, Delete, Create, Assign, Share, Append } = privilege;
const {
  KEY_MAINTABLE_ACCOUNT: Account,
  KEY_MAINTABLE_ACCOUNTBUSINESSAREA: AccountBusinessArea,
  KEY_MAINTABLE_ACCOUNTBUSINESSAREARESPONSIBLE: AccountBusinessAreaResponsible,
  KEY_MAINTABLE_ACTIVITY: Activity,
  KEY_MAINTABLE_CAMPAIGN: Campaign,
  KEY_MAINTABLE_CAMPAIGNPART: CampaignPart,
  KEY_MAINTABLE_COMPETITOR: Competitor,
  KEY_MAINTABLE_CONTACT: Contact,
  KEY_MAINTABLE_CONTACTNOTEBOOK: ContactNotebook,
  KEY_MAINTABLE_GENERALOBJECT: GeneralObject,
  KEY_MAINTABLE_ISSUE: Issue,
  KEY_MAINTABLE_ISSUERESOLUTION: IssueResolution,
  KEY_MAINTABLE_OPPORTUNITY: Opportunity,
  KEY_MAINTABLE_OPPORTUNITYPRODUCTCOMPETITOR: OpportunityProductCompetitor,
  KEY_MAINTABLE_OPPORTUNITYPRODUCTCOMPETITORPROP: OpportunityProductCompetitorProp,
  KEY_MAINTABLE_PROJECT: Project,
  KEY_MAINTABLE_QUOTEHEADER: QuoteHeader,
  KEY_MAINTABLE_RELCONTACTACCOUNT: RelContactAccount,
} = HuxTableIDs;

type TableId = string | null | undefined;
/**
 * Ids are compared without regard to case, so callers may pass them in either spelling.
 */
const isOneOf = (tableId: TableId, ...tables: readonly string[]): boolean =>
  tables.some((table) => StringUtils.equalsIgnoreCase(table, tableId));

/** Parts of a record are judged as the record that they belong to. */
const creationTable = (tableId: TableId): TableId => (isOneOf(tableId, IssueResolution) ? Issue : tableId);
/**
 * Competing products and their properties go by the opportunity. The rest passes through
 * creationTable, so an issue's resolution is deleted with the rights for the issue.
 */
const deletionTable = (tableId: TableId): TableId =>
  isOneOf(tableId, OpportunityProductCompetitor, OpportunityProductCompetitorProp)
    ? Opportunity
    : creationTable(tableId);

/** Whether both the record and its table grant all of these. */
const may = (code: SecurityCode, tableId: TableId, ...rights: readonly Privilege[]): boolean =>
  mayWith(code, ...rights) && mayInTable(tableId, ...rights);

/** What is attached to a contact is judged by its customer. */
const mayAttach = (
  code: SecurityCode,
  tableId: TableId,
  parentCode: SecurityCode,
  ...rights: readonly Privilege[]
): boolean =>
  isOneOf(tableId, Contact) ? may(parentCode, Account, ...rights) : may(code, tableId, ...rights);

/**
 * Finds the share table in which adding an image also needs Create. Four tables derive it from
 * their id, the others from their name.
 */
function imageShareTable(tableId: TableId, tableName: string): string | undefined {
  if (isOneOf(tableId, Account, Activity, Opportunity, Contact))
    return huxShareTableId(String(tableId).toUpperCase());
  // The name 'ISSUE', for example, looks up KEY_MAINTABLE_ISSUESHARE. The spelling must match the
  // key exactly, and a name without such a key gives undefined.
  return (HuxTableIDs as Readonly<Record<string, string>>)[`KEY_MAINTABLE_${tableName}SHARE`];
}

/** What the signed-in user may do with a record. Record and table both have to grant it. */
export const Security = {
  canCreate(code: SecurityCode, tableId: TableId): boolean {
    // For these tables the record's code is ignored; Create in the table is enough.
    if (isOneOf(tableId, Account, Competitor, GeneralObject)) return mayInTable(tableId, Create);
    // Here the code needs Read, Write and Append, 1 + 2 + 64 = 67, while the table needs only
    // Create.
    if (isOneOf(tableId, Contact, AccountBusinessArea))
      return mayWith(code, Read, Write, Append) && mayInTable(tableId, Create);
    return mayWith(code, Read, Append) && mayInTable(creationTable(tableId), Create, Read);
  },

  // This app uses nothing of what follows.
  getEntityPermission,
  userHasRight,
  userHasOrganisationRight,
  // A relation between contact and customer is judged by the parent's code and the Account table;
  // `code` and `mainTableId` then play no part.
  canCreateInList: (
    code: SecurityCode,
    mainTableId: TableId,
    childTableId: TableId,
    parentCode: SecurityCode,
  ): boolean =>
    isOneOf(childTableId, RelContactAccount)
      ? mayWith(parentCode, Read, Write, Append) && mayInTable(Account, Create)
      : mayWith(code, Read, Write, Append) && mayInTable(mainTableId, Create),

  // With code 3 and table rights 3 the answer is true; with code 1 it is false even if the table
  // grants 127.
  canWrite: (code: SecurityCode, tableId: TableId): boolean => may(code, tableId, Read, Write),
  // Unlike canWrite, this asks Read of the code only; the table has to grant just Write.
  canWriteInList: (
    code: SecurityCode,
    mainTableId: TableId,
    childTableId: TableId,
    parentCode: SecurityCode,
  ): boolean =>
    isOneOf(childTableId, RelContactAccount)
      ? mayWith(parentCode, Read, Write) && mayInTable(Account, Write)
      : mayWith(code, Read, Write) && mayInTable(mainTableId, Write),

  // For a quote header the table needs to grant only Read; Write and Append are then up to the
  // record's code.
  canAppend: (code: SecurityCode, tableId: TableId): boolean =>
    tableId === QuoteHeader
      ? mayWith(code, Read, Write, Append) && mayInTable(tableId, Read)
      : may(code, tableId, Read, Write, Append),

  // The first three tables need no Delete right, but Read and Write on the customer. A contact
  // with code 0 can be deleted if the parent's code and the Account table both hold 3.
  canDelete: (code: SecurityCode, tableId: TableId, parentCode: SecurityCode): boolean =>
    isOneOf(tableId, Contact, AccountBusinessArea, AccountBusinessAreaResponsible)
      ? may(parentCode, Account, Read, Write)
      : may(code, deletionTable(tableId), Read, Delete),
  canDeleteInList(
    code: SecurityCode,
    mainTableId: TableId,
    childTableId: TableId,
    parentCode: SecurityCode,
  ): boolean {
    // These rows belong to a customer, so the Account table decides in place of the list's main
    // table.
    const isOfAccount =
      isOneOf(mainTableId, Contact) ||
      (isOneOf(mainTableId, AccountBusinessArea) && isOneOf(childTableId, AccountBusinessAreaResponsible));
    if (isOfAccount) return may(code, Account, Read, Write);
    if (isOneOf(childTableId, RelContactAccount))
      return mayWith(parentCode, Read, Write, Append) && mayInTable(Account, Create);
    // Taking a row out of any other list counts as changing the main record, so Write is asked and
    // not Delete.
    return may(code, mainTableId, Read, Write);
  },

  // Sharing adds an entry to a share table, so full rights of 127 on record and table are not
  // enough without Create there.
  canShare: (code: SecurityCode, tableId: TableId): boolean =>
    may(code, tableId, Read, Write, Share) && mayInTable(huxShareTableId(tableId ?? ''), Create),
  canAssign: (code: SecurityCode, tableId: TableId): boolean => may(code, tableId, Read, Write, Assign),
  // Depends on the kind of table alone; no right is looked up.
  canFollow: (tableId: TableId): boolean => isOneOf(tableId, Account, Activity, Opportunity),

  // An image on a contact is judged by the customer's rights, but Create is still looked up in the
  // contact's own share table.
  canAddImage: (code: SecurityCode, tableId: TableId, tableName: string, parentCode: SecurityCode): boolean =>
    mayAttach(code, tableId, parentCode, Read, Write, Append) &&
    mayInTable(imageShareTable(tableId, tableName), Create),
  canUpdateImage: (code: SecurityCode, tableId: TableId, parentCode: SecurityCode): boolean =>
    mayAttach(code, tableId, parentCode, Read, Write),

  // Linking a child touches three tables: the parent is changed, the relation gets an entry, and
  // the child is only read.
  canBrowse: (
    code: SecurityCode,
    parentTableId: TableId,
    relationTableId: TableId,
    childTableId: TableId,
  ): boolean =>
    mayWith(code, Read, Write, Append) &&
    mayInTable(parentTableId, Read, Write) &&
    mayInTable(relationTableId, Create) &&
    mayInTable(childTableId, Read),
  canDeleteBrowse: (code: SecurityCode, parentTableId: TableId): boolean =>
    mayWith(code, Read, Write, Append) && mayInTable(parentTableId, Read, Write),

  canAddDocument: (code: SecurityCode, tableId: TableId, parentCode: SecurityCode): boolean =>
    mayAttach(code, tableId, parentCode, Read, Write, Append),
  canUpdateDocument: (code: SecurityCode, tableId: TableId, parentCode: SecurityCode): boolean =>
    mayAttach(code, tableId, parentCode, Read, Write),
  // Asks the Account table whichever table the document's record is in. Code and table both need 1
  // + 2 + 64 + 4 = 71.
  canDeleteDocument: (code: SecurityCode): boolean => may(code, Account, Read, Write, Append, Delete),
  canDownload: (code: SecurityCode): boolean => may(code, Account, Read),

  canUpdateDeleteNotebook(
    code: SecurityCode,
    tableId: TableId,
    parentCode: SecurityCode,
    isNewEntity: boolean,
  ): boolean {
    // An existing record goes by its code and table, or by those of the customer if it is a
    // contact.
    if (!isNewEntity) return mayAttach(code, tableId, parentCode, Read, Write);
    // For a new record neither code is consulted. A new contact passes here without a table check;
    // canCreateNotebook adds its own.
    return isOneOf(tableId, Contact) || mayInTable(tableId, Read, Write);
  },
  canCreateNotebook(
    code: SecurityCode,
    tableId: TableId,
    parentCode: SecurityCode,
    isNewEntity: boolean,
  ): boolean {
    // Creating builds on the right to update, so whatever is refused there is refused here too.
    if (!Security.canUpdateDeleteNotebook(code, tableId, parentCode, isNewEntity)) return false;
    // A contact's notes need Append on the customer and Create in the notebook table. For a new
    // contact, Account rights of 64 and notebook rights of 8 are enough, even with both codes
    // null.
    if (isOneOf(tableId, Contact)) {
      const mayAppend = isNewEntity || userHasRight(parentCode, Append);
      return mayAppend && mayInTable(Account, Append) && mayInTable(ContactNotebook, Create);
    }
    // For other tables one table has to grant both Append and Create, 64 + 8 = 72, besides what
    // updating needs.
    return (isNewEntity || userHasRight(code, Append)) && mayInTable(tableId, Append, Create);
  },

  /** Gives the rights for the buttons of a record's header. */
  setUpEntityActionButtons: (
    code: SecurityCode,
    tableId: TableId,
    parentCode: SecurityCode = null,
  ): EntityRights => ({
    Create: userHasRight(code, Create),
    Assign: Security.canAssign(code, tableId),
    Share: Security.canShare(code, tableId),
    Delete: Security.canDelete(code, tableId, parentCode),
    Write: Security.canWrite(code, tableId),
    Append: Security.canAppend(code, tableId),
    Follow: Security.canFollow(tableId),
    Document: Security.setUpDocumentPermissions(code, tableId, parentCode),
  }),
  getEntityNotebookPermission(
    code: SecurityCode,
    tableId: TableId,
    parentCode: SecurityCode,
    isNewEntity: boolean,
  ): Record<'Create' | 'Update' | 'Delete', boolean> {
    // Deleting a note takes the same right as updating it, so one answer serves both.
    const Update = Security.canUpdateDeleteNotebook(code, tableId, parentCode, isNewEntity);
    return {
      Create: Security.canCreateNotebook(code, tableId, parentCode, isNewEntity),
      Update,
      Delete: Update,
    };
  },
  /** false: records of that table have no documents. */
  setUpDocumentPermissions: (
    code: SecurityCode,
    tableId: TableId,
    parentCode: SecurityCode,
  ): DocumentRights | false =>
    isOneOf(
      tableId,
      Account,
      Activity,
      Campaign,
      CampaignPart,
      Competitor,
      Contact,
      GeneralObject,
      Issue,
      Opportunity,
      Project,
    ) && {
      add: Security.canAddDocument(code, tableId, parentCode),
      update: Security.canUpdateDocument(code, tableId, parentCode),
      delete: Security.canDeleteDocument(code),
      download: Security.canDownload(code),
    },
};

/** What the user may do in a child list, looked up by its filter group. Lists without an entry keep what their form says. */
export function childListPermission(
  { FilterGroupID, MainTableID }: Pick<FilterLayoutResponse, 'FilterGroupID' | 'MainTableID'>,
  ownerCode: SecurityCode,
): Record<string, { canCreate: boolean }> {
  // The key is the filter group's id in upper case, so a lookup has to use that form too.
  const answer = (canCreate: boolean) => ({ [FilterGroupID.toUpperCase()]: { canCreate } });
  const isFieldService = ApplicationStore.getApplicationType() === ApplicationTypes.HUX_ZOQ_FIELD_SERVICE;
  // Without a usable server no rights are asked and creating is offered; otherwise canCreate
  // decides by the owner's code.
  if (isFieldService && isOneOf(MainTableID, TableIDs.Opportunity))
    return answer(!isServerUsable() || Security.canCreate(ownerCode, MainTableID));
  const isTimeReport = isOneOf(MainTableID, TableIDs.ServiceAssignmentReportedTime);
  // Only time reports without the feature are refused. With it, and for the remaining lists, the
  // empty object leaves the decision to the form.
  return isTimeReport && !IsFeatureEnabled('EnhancedTimeReporting') ? answer(false) : {};
}
