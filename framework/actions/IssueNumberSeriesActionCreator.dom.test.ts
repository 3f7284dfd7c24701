/*
 * Asks for the issue number settings with the feature on and then off, and compares the number of
 * requests with what the store says.
 */
import { expect, test } from 'vitest';
import { atWork } from './testing/atWork';

const SETTINGS =
  '<issuenumbersettings><useIssueNumberSeries>true</useIssueNumberSeries></issuenumbersettings>';

test('the server is asked about issue numbers, and its answer counts, only while the feature is on', async () => {
  const { device, during, features } = await atWork();
  const { IssueNumberSeriesActionCreator } = await import('./IssueNumberSeriesActionCreator');
  const { IssueNumberSeriesStore } = await import('../stores/IssueNumberSeriesStore');
  let requests = 0;
  device.fetch = async ({ url }) => {
    // Only requests for the settings count, since other reads go through the same `fetch`.
    if (url.includes('/Issue/GetNumberSettings')) requests++;
    return Response.json({ FileData: btoa(SETTINGS) });
  };
  async function askWith(Enabled: boolean) {
    features.list = [{ FeatureID: 'GenerateIssueNumberSeries', Enabled }];
    await during(IssueNumberSeriesActionCreator.getIssueNumberSeriesSettings());
    return [requests, IssueNumberSeriesStore.isEnabled];
  }
  expect(await askWith(true)).toEqual([1, true]);
  // With the feature off the action returns before it asks or clears the store, so `isEnabled`
  // must turn false without either.
  expect(await askWith(false)).toEqual([1, false]);
});
