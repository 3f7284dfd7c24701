type Value = unknown;

/** The one column that counts the other way round: 0 is ticked, 8 is not. */
const isReversed = (controlName?: string): boolean => controlName === 'Service.WarrantyCheck';
const whole = (value: Value): number => Number.parseInt(String(value), 10);

export function isTicked(value: Value, controlName?: string): boolean {
  if (isReversed(controlName)) return whole(value) === 0;
  return value === true || whole(value) === 1;
}

/** The new state in the form that the column holds: 1 and 0, or true and false. */
export function tickedValue(isOn: boolean, before: Value, controlName?: string): number | boolean {
  if (isReversed(controlName)) return isOn ? 0 : 8;
  return Number.isNaN(Number(before)) ? isOn : Number(isOn);
}
