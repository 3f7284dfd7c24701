import { dispatch } from '../common/dispatch/CommonDispatcher';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { CodeGroupService } from '../services/CodeGroupService';
import { announce } from './announce';

const NAME = 'CodeGroupActionCreator';

/** Code groups: the lists of codes and their descriptions behind combo boxes and the columns of cards. */
export const CodeGroupActionCreator = {
  /** Reads the codes of a form's fields from the base data, by the id of their group. */
  getCodeGroupsFromDb: (codeGroupIds: readonly string[]) =>
    announce(
      `${NAME} - getCodeGroupsFromDb`,
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      (codeGroups) => dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_DONE', { codeGroups }),
      ({ message }) => dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FAILED', { errorMessage: message }),
    ),
  /** Does the same for the cards of a child list, under another action: the form is not loaded again for it. */
  getCodeGroupsFromDbForCardView: (codeGroupIds: readonly string[]) =>
    announce(
      `${NAME} - getCodeGroupsFromDbForCardView`,
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      (codeGroups) => dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE', { codeGroups }),
      ({ message }) =>
        dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_FAILED', { errorMessage: message }),
    ),
  /** Asks the server for a named list such as "GetLanguages". The action carries `tag`, by which a field knows its answer. */
  fetchCodeGroup: (group: string, tag: string) =>
    announce(
      `${NAME} - fetchCodeGroup`,
      () => CodeGroupService.getCodeGroup(group),
      (data) => dispatch('FETCH_CODE_GROUP_FROM_DB_DONE', { codeGroup: tag, data }),
      ({ message }) => dispatch('FETCH_CODE_GROUP_FROM_DB_FAILED', { errorMessage: message }),
    ),
};
