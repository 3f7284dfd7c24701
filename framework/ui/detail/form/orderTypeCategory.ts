import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { BaseDataDbService } from '../../../services/basedata/BaseDataDbService';

/** The category that the base data has for a type of order; null where it has none, or cannot be read. */
export async function getServiceOrderTypeCategory(code: string): Promise<unknown> {
  try {
    const [type] = await BaseDataDbService.fetchCodesByIds([code]);
    return type?.Category ?? null;
  } catch (error) {
    LoggerUtils.error(`[Detail - getServiceOrderTypeCategory] Error: ${error}`);
    return null;
  }
}
