/*
 * Checks how base64 settings documents become the values that `SettingsStore` and the polling use.
 * Some cases send a document through the dispatcher and read it back from the store; the others
 * call the reading functions directly. The store is one shared object, so it is emptied before
 * each case.
 */
import { beforeEach, expect, it } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { regional } from '../common/facts/regional';
import { base64 } from '../core/codec/base64';
import { SettingsStore } from './SettingsStore';
import { readPollIntervalMs, readSettingsDocument } from './settings/serverSettings';

const receive = (elements: string) => {
  const fileData = base64.encode(`<fieldservicesettings>${elements}</fieldservicesettings>`);
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', readSettingsDocument(fileData, 'fieldservicesettings'));
};
beforeEach(() => SettingsStore.initializeSettings());

// The columns are getter, element, its text, the value expected and the value when the server says
// nothing. "TRUE" counts for `getAutoreportTime` but not for `getReportSafetyInspection`, 9 is
// dropped from "5, 0,9", and sync point 120 has no name but keeps its place as undefined.
it.each([
  ['getAutoreportTime', 'autoreporttime', 'TRUE', true, false],
  ['getReportSafetyInspection', 'reportingsafetyinspectionmandatory', 'TRUE', false, false],
  ['getReportSafetyInspection', 'reportingsafetyinspectionmandatory', 'true', true, false],
  ['getMaterialLineWithLineType1', 'materiallinewithlinetype1', '1', true, false],
  ['getServiceErrorReport', 'seviceerrorreport', 'False', false, false],
  ['getConfirmServiceReportAsDefinite', 'confirmservicereportasdefinite', '189', 189, 190],
  ['getShownWarehouseList', 'shownWarehouseList', '5, 0,9', [5, 0], [0, 1, 2, 3, 4, 5]],
  ['getSelectedInspectionSkillCodes', 'inspectionsSkillCodes', 'A,B', ['A', 'B'], []],
  [
    'getSyncPointsStatus',
    'syncPointsStatus',
    '145,189,120',
    { status: ['WorkStarted', 'WorkCompleted', undefined], statusInNumeral: [145, 189, 120] },
    { status: [], statusInNumeral: [] },
  ],
] as const)('%s reads %s "%s"', (getter, element, text, expected, unset) => {
  expect(SettingsStore[getter]()).toEqual(unset);
  receive(`<${element}>${text}</${element}>`);
  expect(SettingsStore[getter]()).toEqual(expected);
  // An empty element brings the default back instead of keeping the value received before.
  receive(`<${element}/>`);
  expect(SettingsStore[getter]()).toEqual(unset);
});

it('the locale and time zone of the server are known to all', () => {
  receive('<locale>sv-SE</locale><timezone>Europe/Stockholm</timezone>');
  expect(regional).toMatchObject({ serverLocale: 'sv-SE', serverTimeZone: 'Europe/Stockholm' });
  SettingsStore.initializeSettings();
  // `regional` lies outside the store's state, so emptying the store has to clear it too.
  expect(regional.serverLocale).toBeUndefined();
});

it('a document of another kind is refused', () => {
  expect(() => readSettingsDocument(btoa('<other/>'), 'guvsettings')).toThrow('guvsettings');
  expect(() => readSettingsDocument(btoa('no XML'), 'guvsettings')).toThrow();
});

// Seconds become milliseconds, so 45 gives 45000 and "30s" gives 30000. Text without a number, an
// empty element or none at all gives 20000.
it.each([
  ['<pollinginterval>45</pollinginterval>', 45_000],
  ['<pollinginterval>30s</pollinginterval>', 30_000],
  ['<pollinginterval>soon</pollinginterval>', 20_000],
  ['<pollinginterval/>', 20_000],
  ['', 20_000],
])('the polling interval of "%s" is %i ms', (element, expected) => {
  const fileData = btoa(`<offlinebasedatasettings>${element}</offlinebasedatasettings>`);
  expect(readPollIntervalMs(readSettingsDocument(fileData, 'offlinebasedatasettings'))).toBe(expected);
});
