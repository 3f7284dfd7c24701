export interface FormFieldError {
  readonly controlName: string;
  /** What the field is called. Another one may show the same column under another name. */
  readonly label?: string;
  readonly errorMessage: string;
}

/** One for each control. Answers whether anything has changed: controls report again with every drawing. */
export class FieldErrors {
  #errors: readonly FormFieldError[] = [];

  get list(): readonly FormFieldError[] {
    return this.#errors;
  }
  add(error: FormFieldError): boolean {
    const at = this.#errors.findIndex(({ controlName }) => controlName === error.controlName);
    if (this.#errors[at]?.errorMessage === error.errorMessage) return false;
    this.#errors = at < 0 ? [...this.#errors, error] : this.#errors.with(at, error);
    return true;
  }
  remove(controlName: string): boolean {
    const rest = this.#errors.filter((error) => error.controlName !== controlName);
    const isChanged = rest.length < this.#errors.length;
    this.#errors = rest;
    return isChanged;
  }
  clear(): boolean {
    const isChanged = this.#errors.length > 0;
    this.#errors = [];
    return isChanged;
  }
}
