/*
 * Checks which cost lines count as pending before and after they are submitted, and what the store
 * holds when the decimals of a product can or cannot be read.
 */
import { line } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { onJob } from '../api/testing/onJob';

/**
 * Sorted, so that the order of the lines doesn't matter.
 */
const statusesOf = (lines: readonly Record<string, unknown>[]) =>
  lines.map(({ MiscCostStatus }) => MiscCostStatus).sort();

test('cost lines are pending until they are submitted, or with the wider rule until they are approved', async () => {
  const { id, waiting, letArrive, onServer } = await onJob(3);
  const { MiscCostReportingActionCreator: Costs } = await import('./MiscCostReportingActionCreator');
  const { ServiceLineAPI } = await import('../api/ServiceLineAPI');
  // The lines are the second entry of the result.
  const pending = async (widen = false) => (await Costs.fetchPendingServiceLineEntries(id, widen))[1];
  expect([statusesOf(await pending()), statusesOf(await pending(true))]).toEqual([[10], [10]]);

  await Costs.submitServiceLineMiscCostForApproval(await pending());
  // Submitting moves the line from status 10 to 20. The narrow rule then drops it, while the wider
  // one keeps it until it is approved.
  expect([statusesOf(await pending()), statusesOf(await pending(true))]).toEqual([[], [20]]);
  // The submitted change is still waiting on the device, so it is saved through `ServiceLineAPI`
  // before the server's record is compared.
  for (const change of await waiting()) await ServiceLineAPI.saveEntity(change);
  await letArrive();
  expect(onServer('ServiceLine', line(305))).toMatchObject({ MiscCostStatus: 20, UsedQty: 1 });
});

test('the decimals of a product reach the store; a failure is announced as done, without a number', async () => {
  const { device, actions } = await onJob(3);
  const { MiscCostReportingActionCreator } = await import('./MiscCostReportingActionCreator');
  const { NumberOfDecimalsStore } = await import('../stores/NumberOfDecimalsStore');
  await MiscCostReportingActionCreator.getNumberOfDecimals('OIL-1');
  // The second product is asked for without a connection. It still announces
  // `FETCH_NUMBER_OF_DECIMALS_DONE`, so the type is counted twice, but its number stays undefined.
  device.setConnection('none');
  await MiscCostReportingActionCreator.getNumberOfDecimals('PARKING');
  expect(['OIL-1', 'PARKING'].map((number) => NumberOfDecimalsStore.getNumberOfDecimals(number))).toEqual([
    2,
    undefined,
  ]);
  expect(actions.filter((type) => type === 'FETCH_NUMBER_OF_DECIMALS_DONE')).toHaveLength(2);
});
