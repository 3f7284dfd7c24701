import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { EntityRecord } from '../common/records/uploads';
import { messageOf } from '../core/messageOf';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { CodeGroupService } from '../services/CodeGroupService';
import { announce } from './announce';

const NAME = 'CodeGroupActionCreator';

type CodeGroups = Readonly<Record<string, readonly EntityRecord[]>>;

/** The actions that tell the stores how a read of codes has ended. */
const outcomes = {
  getCodeGroupsFromDbDone: (codeGroups: CodeGroups): void =>
    dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_DONE', { codeGroups }),
  getCodeGroupsFromDbFailed: (error: unknown): void =>
    dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FAILED', { errorMessage: messageOf(error) }),
  getCodeGroupsFromDbForCardViewDone: (codeGroups: CodeGroups): void =>
    dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE', { codeGroups }),
  getCodeGroupsFromDbForCardViewFailed: (error: unknown): void =>
    dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_FAILED', { errorMessage: messageOf(error) }),
  fetchCodeGroupDone: (codeGroup: string, data: readonly EntityRecord[]): void =>
    dispatch('FETCH_CODE_GROUP_FROM_DB_DONE', { codeGroup, data }),
  fetchCodeGroupFailed: (error: unknown): void =>
    dispatch('FETCH_CODE_GROUP_FROM_DB_FAILED', { errorMessage: messageOf(error) }),
};

/** Code groups: the lists of codes and their descriptions behind combo boxes and the columns of cards. */
export const CodeGroupActionCreator = {
  ...outcomes,
  /** Reads the codes of a form's fields from the base data, by the id of their group. */
  getCodeGroupsFromDb: (codeGroupIds: readonly string[]) =>
    announce(
      `${NAME} - getCodeGroupsFromDb`,
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      outcomes.getCodeGroupsFromDbDone,
      outcomes.getCodeGroupsFromDbFailed,
    ),
  /** Does the same for the cards of a child list, under another action: the form is not loaded again for it. */
  getCodeGroupsFromDbForCardView: (codeGroupIds: readonly string[]) =>
    announce(
      `${NAME} - getCodeGroupsFromDbForCardView`,
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      outcomes.getCodeGroupsFromDbForCardViewDone,
      outcomes.getCodeGroupsFromDbForCardViewFailed,
    ),
  /** Asks the server for a named list such as "GetLanguages". The action carries `tag`, by which a field knows its answer. */
  fetchCodeGroup: (group: string, tag: string) =>
    announce(
      `${NAME} - fetchCodeGroup`,
      () => CodeGroupService.getCodeGroup(group),
      (codes) => outcomes.fetchCodeGroupDone(tag, codes),
      outcomes.fetchCodeGroupFailed,
    ),
};
