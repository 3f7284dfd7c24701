import $ from 'jquery';

export interface AutomationAttribute {
  name: string;
  /** A text, or a function of the control that gives one. */
  value: unknown;
}
export type AutomationAttributes = AutomationAttribute | readonly AutomationAttribute[] | null;

/** Writes the automation attributes of a control onto one of its parts, which the suffix names. */
export function addAttributes(
  part: JQuery | Element | null | undefined,
  owner: unknown,
  attributes: AutomationAttributes | undefined,
  suffix?: string,
): void {
  for (const { name, value } of [attributes ?? []].flat() as AutomationAttribute[]) {
    const text = String(typeof value === 'function' ? value(owner) : value);
    $(part ?? []).attr(name, suffix ? `${text}-${suffix}` : text);
  }
}
