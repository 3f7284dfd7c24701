import $ from 'jquery';

/** The keys that are held down, under their names: "Shift", "a". */
class Keyboard {
  pressedKeys: Record<string, true> = {};

  constructor() {
    // The browser fills a form by events of the same name that have no key.
    $(document).on('keydown.keyboard', ({ key }) => key && this.press(key));
    $(document).on('keyup.keyboard', ({ key }) => key && this.unpress(key));
    // Whatever is released while another window has the focus is not told to this one.
    $(window).on('blur.keyboard', () => {
      this.pressedKeys = {};
    });
  }
  press(key: string): void {
    this.pressedKeys[key] = true;
    this.announceKeys();
  }
  unpress(key: string): void {
    // With Shift pressed or released meanwhile, a letter comes up under its other name.
    for (const name of [key, key.toLowerCase(), key.toUpperCase()]) delete this.pressedKeys[name];
    this.announceKeys();
  }
  isPressed(key: string): boolean {
    return key in this.pressedKeys;
  }
  announceKeys(): void {
    $(document.body).triggerHandler('keys', [Object.keys(this.pressedKeys)]);
  }
}
export const keyboard = new Keyboard();
