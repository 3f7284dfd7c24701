/*
 * Feeds base64 settings documents to the check and expects true only for the word "true" in either
 * letter case.
 */
import { expect, test } from 'vitest';
import { base64 } from '../../core/codec/base64';

import { IssueNumberSettingAPI } from './IssueNumberSettingAPI';

const settings = (choice: string): string =>
  `<issuenumbersettings><useIssueNumberSeries>${choice}</useIssueNumberSeries></issuenumbersettings>`;

// "1" does not count as true, and a document without the element, or no document, means false.
test.each([
  [btoa(settings('TRUE')), true],
  [base64.encode(settings('true')), true],
  [btoa(settings('1')), false],
  [btoa('<issuenumbersettings/>'), false],
  ['', false],
])('issue numbers by the settings %s', (fileData, isEnabled) => {
  expect(IssueNumberSettingAPI.isGenerateIssueNumberSettingEnabled(fileData)).toBe(isEnabled);
});
