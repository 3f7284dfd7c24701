/*
 * Decides whether issue numbers are generated, by searching the parsed settings for one flag and
 * its text.
 */
import { ObjectUtils } from './ObjectUtils';
import { StringUtils } from './StringUtils';

export const IssueNumberSettingAPI = {
  /** Reads the server's settings document, XML in base64. */
  isGenerateIssueNumberSettingEnabled(fileData: string | null | undefined): boolean {
    // An empty text gives undefined here, which both searches turn into null and so into false.
    const settings = StringUtils.transformXmlBase64toJson(fileData)?.issuenumbersettings;
    const choice = ObjectUtils.findKeyNested(settings, 'useIssueNumberSeries');
    return StringUtils.isTrue(ObjectUtils.findKeyNested(choice, '#text'));
  },
};
