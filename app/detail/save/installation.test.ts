/*
 * Checks that a saved installation carries the product and serial number entered on the position,
 * while a removal passes through unchanged.
 */
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { expect, test } from 'vitest';
import { linkInstalledPart } from './installation';

const changes = {
  'AsBuiltStructure.ComponentProductNo': 'TROLLEY-5',
  'AsBuiltStructure.ComponentSerialNumber': 'TR-7',
};
const sent = (AsBuiltRemoveInstall: EntityRecord) =>
  linkInstalledPart({ entityId: 'KEY', entityMap: { AsBuiltRemoveInstall } }, { changes }).entityMap
    ?.AsBuiltRemoveInstall;

test('an installation names the part that was entered, and a removal names none', () => {
  expect(sent({ InstallAsBuiltStructureID: 'A' })).toMatchObject({
    InstallComponentProductNo: 'TROLLEY-5',
    InstallComponentSerialNumber: 'TR-7',
  });
  // Both part columns are among the changes here too; without InstallAsBuiltStructureID they are
  // not added.
  expect(sent({ RemovalAsBuiltStructureID: 'A' })).toEqual({ RemovalAsBuiltStructureID: 'A' });
});
