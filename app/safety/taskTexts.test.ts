import { toTask } from 'tavrin-common/api/safety/tasks';
import { regional } from 'tavrin-common/common/facts/regional';
import { expect, test } from 'vitest';
import { allowedValues } from './taskTexts';

test.each([
  [{}, ''],
  [{ RangeValueFrom: '0', Operator1: '>=', RangeValueTo: 5, Operator2: '<=' }, '0 to 5 V'],
  [{ RangeValueTo: 12, Operator2: '<', ExternalLimitTo: '9', Operator4: '<' }, 'less than 9 V'],
  [{ RangeValueFrom: 3, Operator1: '>', AlarmLimitFrom: 12, Operator5: '>' }, 'more than 12 V'],
  [{ TrendLimit: 5, Operator7: 'constructor' }, ''],
])('a task with the limits %j allows "%s"', (ServiceCheckListTask, expected) => {
  const task = toTask({ ServiceCheckListTask, ServiceCheckListResult: { ResultType: 1 } });
  expect(allowedValues(task, 'V')).toBe(expected);
});

test('a limit stands in the decimal sign that its field takes', () => {
  const before = { ...regional };
  Object.assign(regional, { useDeviceLocale: false, serverLocale: 'de-DE' });
  const ServiceCheckListTask = { RangeValueFrom: 0.5, Operator1: '>=', RangeValueTo: '2.5', Operator2: '<=' };
  const task = toTask({ ServiceCheckListTask, ServiceCheckListResult: { ResultType: 1 } });
  const allowed = allowedValues(task, 'bar');
  Object.assign(regional, before);
  expect(allowed).toBe('0,5 to 2,5 bar');
});
