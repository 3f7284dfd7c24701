interface KeyPress {
  readonly key: string;
  readonly currentTarget: EventTarget | null;
}

/** Backspace, arrows and the like write nothing: they are for the field itself. */
const writes = ({ key }: KeyPress): boolean => key.length === 1;

/** Whether a pressed key may write into the field. */
export const InputKeyFilter = {
  // This app uses nothing of what follows.
  numericOnly(event: KeyPress, allowDecimal = true, allowNegative = true): boolean {
    const { value = '', selectionStart = 0 } = (event.currentTarget ?? {}) as Partial<HTMLInputElement>;
    if (event.key === '-') return allowNegative && selectionStart === 0 && !(Number.parseFloat(value) < 0);
    if (event.key === '.') return allowDecimal && !value.includes('.');
    return !writes(event) || /\d/.test(event.key);
  },
  alphanumericOnly: (event: KeyPress): boolean => !writes(event) || /[a-z\d]/i.test(event.key),
};
