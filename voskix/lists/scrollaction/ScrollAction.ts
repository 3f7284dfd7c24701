import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { classOrSelector } from '../../core/classOrSelector';

export interface ScrollActionSettings {
  /** The elements of the page to mark: a selector or a class. */
  scrollActionTarget: string;
  classToAdd: string;
}
const SCROLLACTION_DEFAULTS: ScrollActionSettings = {
  scrollActionTarget: 'js-scroll-target',
  classToAdd: 'scrolled-down',
};

/** Gives other elements a class while its own element is scrolled down, and takes it away on the way up. */
@control('scrollaction', SCROLLACTION_DEFAULTS, { restarts: true })
export class ScrollAction extends Control<ScrollActionSettings> {
  lastScrollTop = 0;

  override handleEvents(): void {
    const { scrollActionTarget, classToAdd } = this.settings;
    const targets = (): JQuery<Element> => $(document).find(classOrSelector(scrollActionTarget));
    this.lastScrollTop = 0;
    this.on('scroll', () => {
      const top = this.element.scrollTop() ?? 0;
      targets().toggleClass(classToAdd, top > this.lastScrollTop);
      this.lastScrollTop = top;
    });
    this.undo(() => targets().removeClass(classToAdd));
  }
  unbind(): this {
    return this.teardown();
  }
}
