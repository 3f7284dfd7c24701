/*
 * Checks that steps made by `inSteps` stop once the current owner differs from the one present at
 * their making.
 */
import { zelk } from 'tavrin-common/core/zelk';
import { expect, test, vi } from 'vitest';
import { inSteps } from './inSteps';

test('steps end with the user for whom they were begun', async () => {
  const owner = vi.spyOn(zelk.auth, 'currentOwner').mockReturnValue('ANN');
  const later = vi.fn();
  await inSteps([async () => void owner.mockReturnValue('BEN'), later])();
  expect(later).not.toHaveBeenCalled();
});
