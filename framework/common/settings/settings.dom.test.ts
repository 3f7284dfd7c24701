import { expect, test, vi } from 'vitest';
import { base64 } from '../../core/codec/base64';
import { logger } from '../../core/log/logger';
import { parseORREXAPISecret } from './gatewayCredentials';
import { IssueNumberSettingAPI } from './IssueNumberSettingAPI';

const credentials = { iu: 'https://g', ci: 'id', cs: 'secret', ru: 'r', pu: 'p', oa: 'a', ot: 't', ti: 'T1' };

test('gateway credentials are complete without their secret only', () => {
  const parse = (own: object) => parseORREXAPISecret(JSON.stringify({ ...credentials, ...own }));
  expect(parse({})).toMatchObject({
    endpointUrl: 'https://g/T1/K8TVRCORE/REST',
    orrexApiClientSecret: 'secret',
  });
  expect(parse({ cs: undefined })).toMatchObject({ tenantID: 'T1' });
  expect([parse({ ti: undefined }), parse({ ci: '' }), parseORREXAPISecret('null')]).toEqual(
    Array(3).fill(undefined),
  );
});

test('a broken credential record leaves no secret in the log', () => {
  const logged = vi.spyOn(logger, 'error').mockImplementation(() => undefined);
  expect(parseORREXAPISecret('{"cs":"secret"')).toBeUndefined();
  expect(logged.mock.calls.join()).not.toContain('secret');
});

const settings = (choice: string): string =>
  `<issuenumbersettings><useIssueNumberSeries>${choice}</useIssueNumberSeries></issuenumbersettings>`;

test.each([
  [btoa(settings('TRUE')), true],
  [base64.encode(settings('true')), true],
  [btoa(settings('1')), false],
  [btoa('<issuenumbersettings/>'), false],
  ['', false],
])('issue numbers by the settings %s', (fileData, isEnabled) => {
  expect(IssueNumberSettingAPI.isGenerateIssueNumberSettingEnabled(fileData)).toBe(isEnabled);
});
