/*
 * Saves through the storage object and reads back through it, so what is checked is the stored
 * form and not the value passed in. The cases write to the same keys, and each saves before it
 * reads, so none depends on the one before.
 */
import { expect, it } from 'vitest';
import { StatusFlowLocalStorage as storage } from './StatusFlowLocalStorage';

// "Dispatched" is sent with a list of its own in the first case, yet ends with that of "Assigned".
// An empty list for "Accepted" still counts as one, so the second case is renamed too.
it.each([
  {
    name: '"Accepted" becomes "Assigned", from which "Dispatched" and "Reset" go on as well',
    sent: {
      Dispatched: ['Accepted', 'Rejected'],
      Accepted: ['TravelStarted', 'Dispatched', 'Rejected'],
      TravelStarted: ['TravelStopped', 'ArrivedOnSite', 'Accepted', 'Reset'],
    },
    kept: {
      TravelStarted: ['TravelStopped', 'ArrivedOnSite', 'Reset'],
      Assigned: ['TravelStarted', 'Rejected'],
      Reset: ['TravelStarted', 'Rejected'],
      Dispatched: ['TravelStarted', 'Rejected'],
    },
  },
  {
    name: 'no status is offered twice',
    sent: {
      Accepted: [],
      Deferred: ['Accepted', 'Dispatched'],
      WorkStarted: ['Accepted', 'Dispatched', 'Reset'],
    },
    kept: {
      Assigned: [],
      Reset: [],
      Dispatched: [],
      Deferred: ['Assigned'],
      WorkStarted: ['Assigned', 'Reset'],
    },
  },
  {
    name: 'a flow without "Accepted" stays as it is',
    sent: { Assigned: ['Dispatched'] },
    kept: { Assigned: ['Dispatched'] },
  },
])('$name', ({ sent, kept }) => {
  storage.saveStatusFlowStorage(sent as never);
  expect(storage.retrieveStatusFlowStorage()).toEqual(kept);
});

it('a switch is on only for exactly "true"', () => {
  const isOn = (value: unknown) => {
    storage.saveHideDatePickerOnStatusChange(value);
    return storage.retrieveHideDatePickerOnStatusChange();
  };
  // String() turns true into "true", which is on, and undefined into "undefined", which is off;
  // "TRUE" fails because case counts.
  expect([true, 'true', 'TRUE', false, undefined].map(isOn)).toEqual([true, true, false, false, false]);
});
