/**
 * Types the part of jsdom that builds a page and exposes its VM context.
 */
declare module 'jsdom' {
  export class VirtualConsole {
    on(event: string, listener: (...args: unknown[]) => void): this;
  }
  export class JSDOM {
    constructor(
      html: string,
      options: {
        url: string;
        /**
         * Scripts in the HTML stay inert, while code run from outside works.
         */
        runScripts: 'outside-only';
        pretendToBeVisual?: boolean;
        virtualConsole?: VirtualConsole;
      },
    );
    readonly window: Window & typeof globalThis;
    getInternalVMContext(): import('node:vm').Context;
  }
}
