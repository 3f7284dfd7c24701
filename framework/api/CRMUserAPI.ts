import { LoggerUtils } from '../common/device/LoggerUtils';
import type { EntityRecord } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { LanguageService } from '../services/LanguageService';
import { byPrimaryKey } from './byPrimaryKey';

/** The users of the system: technicians and other staff. */
export const CRMUserAPI = {
  getList: (): Promise<EntityRecord[]> => BaseDataDbService.fetchTableFromDb('CRMUser'),
  /** Reads all users, by primary key. */
  getCRMUserList: async (): Promise<Record<string, EntityRecord>> => byPrimaryKey(await CRMUserAPI.getList()),

  /** Adds the global facility, which only the base data knows, to the signed-in user's record. */
  async saveCRMUserGlobalFacility(): Promise<void> {
    const user = UserLocalStorage.crmUser.get();
    if (!user) return;
    try {
      const [facility] = await BaseDataDbService.fetchTableByColumnFromDb('Facility', 'PrimaryKey', [
        user.FacilityID ?? '',
      ]);
      // The user may have changed while this was read.
      if (!facility || UserLocalStorage.getCrmUserId() !== user.PrimaryKey) return;
      UserLocalStorage.crmUser.set({ ...user, GlobalFacilityID: String(facility.GlobalFacilityID ?? '') });
    } catch (error) {
      LoggerUtils.error(`[CRMUserAPI - saveCRMUserGlobalFacility] Error: ${error}`);
    }
  },

  // This app uses nothing of what follows.
  getUserLanguage: LanguageService.getUserLanguage,
};
