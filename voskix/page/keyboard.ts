import $ from 'jquery';

/** The keys that are held down, under their names: "Shift", "a". */
class Keyboard {
  /** The keys in the order in which they went down. */
  readonly pressedKeys = new Map<string, true>();

  constructor() {
    // Autofill sends key events that have no key.
    $(document).on('keydown.keyboard', ({ key }) => key && this.press(key));
    $(document).on('keyup.keyboard', ({ key }) => key && this.unpress(key));
    // Whatever is released while another window has the focus is not told to this one.
    $(window).on('blur.keyboard', () => {
      if (!this.pressedKeys.size) return;
      this.pressedKeys.clear();
      this.announceKeys();
    });
  }
  press(key: string): void {
    this.pressedKeys.set(key, true);
    this.announceKeys();
  }
  unpress(key: string): void {
    // With Shift pressed or released meanwhile, a letter comes up under its other name.
    for (const name of [key, key.toLowerCase(), key.toUpperCase()]) this.pressedKeys.delete(name);
    this.announceKeys();
  }
  isPressed(key: string): boolean {
    return this.pressedKeys.has(key);
  }
  announceKeys(): void {
    $(document.body).triggerHandler('keys', [[...this.pressedKeys.keys()]]);
  }
}
export const keyboard = new Keyboard();
