type Restore = (element: HTMLElement) => void;

/** The steps that take back what a control did, and the changes to elements that write such a step themselves. */
export class UndoStack {
  readonly #steps: (() => void)[] = [];
  /** The attributes, classes and styles of each element whose first value is kept already. */
  #kept = new WeakMap<HTMLElement, Set<string>>();

  push(step: () => void): void {
    this.#steps.push(step);
  }
  /** Runs all steps, the last one first. */
  unwind(): void {
    while (this.#steps.length) this.#steps.pop()?.();
    this.#kept = new WeakMap();
  }

  setAttribute(element: HTMLElement, name: string, value: string | null): void {
    this.#keep(element, `[${name}]`, attributeWriter(name, element.getAttribute(name)));
    attributeWriter(name, value)(element);
  }
  setClass(element: HTMLElement, name: string, isOn: boolean): void {
    this.#keep(element, `.${name}`, classWriter(name, element.classList.contains(name)));
    classWriter(name, isOn)(element);
  }
  setStyle(element: HTMLElement, name: string, value: string): void {
    this.#keep(element, name, styleWriter(name, element.style.getPropertyValue(name)));
    styleWriter(name, value)(element);
  }

  #keep(element: HTMLElement, what: string, restore: Restore): void {
    const kept = this.#kept.get(element) ?? new Set();
    if (kept.has(what)) return;
    this.#kept.set(element, kept.add(what));
    // Held weakly, since a list draws and drops many rows between two teardowns.
    const reference = new WeakRef(element);
    this.push(() => {
      const alive = reference.deref();
      if (alive) restore(alive);
    });
  }
}

const attributeWriter =
  (name: string, value: string | null): Restore =>
  (element) =>
    value === null ? element.removeAttribute(name) : element.setAttribute(name, value);

const classWriter =
  (name: string, isOn: boolean): Restore =>
  (element) => {
    element.classList.toggle(name, isOn);
    if (!element.classList.length) element.removeAttribute('class');
  };

const styleWriter =
  (name: string, value: string): Restore =>
  (element) => {
    element.style.setProperty(name, value);
    if (!element.getAttribute('style')) element.removeAttribute('style');
  };
