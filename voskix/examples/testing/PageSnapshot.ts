import $ from 'jquery';
import { DOM } from '../../core/elements';
import { handlersOf } from '../../core/handlers';
import { isPageElement } from '../../core/pageElement';

/** The root element, the body, and all that is in the body. */
const allElements = (): Element[] => [document.documentElement, ...document.querySelectorAll('body, body *')];
const nameOf = (target: EventTarget): string =>
  target instanceof Element ? DOM.getSimpleSelector(target) : target === window ? 'window' : 'document';

/** The classes and attributes of an element, written as ".class" and "[attribute]". */
function marksOf(element: Element): string[] {
  const attributes = [...element.attributes].filter(
    ({ name, value }) => name !== 'class' && (name !== 'style' || value),
  );
  return [...[...element.classList].map((name) => `.${name}`), ...attributes.map(({ name }) => `[${name}]`)];
}

/** The jQuery handlers of a target, written as "click.tooltip.c7". The stubs that jQuery keeps for itself are not. */
function handlerNames(target: EventTarget): string[] {
  return Object.values(handlersOf(target) ?? {})
    .flat()
    .filter(({ namespace }) => typeof namespace === 'string')
    .map(({ origType, namespace }) => [origType, namespace].filter(Boolean).join('.'));
}

/** The items of a list that an earlier list does not account for, each earlier one counting once. */
function beyond(earlier: readonly string[] = [], now: readonly string[]): string[] {
  const rest = [...earlier];
  return now.filter((item) => !rest.includes(item) || !rest.splice(rest.indexOf(item), 1));
}

/** Whether an element is a popup that controls share, or the frame that the page keeps for dialogs. */
const isShared = (element: Element): boolean =>
  isPageElement(element) || element.matches('#jov-modal-root, #jov-modal-root > .overlay');
const isInSharedPopup = (element: Element): boolean => $(element).parents().get().some(isPageElement);

/** The markup and the jQuery handlers of the page at one moment, to find what has been added since. */
export class PageSnapshot {
  private readonly marks = new Map(allElements().map((each) => [each, marksOf(each)]));
  private readonly markup = new Map(
    $('.stage *')
      .get()
      .map((each) => [each as Element, each.outerHTML]),
  );
  private readonly handlers = new Map(this.targets().map((each) => [each, handlerNames(each)]));

  /** Describes the elements, classes, attributes and handlers that are new, except what is meant to stay. */
  leaks(stays: readonly string[] = []): string[] {
    // "[style]" speaks of an attribute of the page's elements, and must not excuse every new element that has one.
    const selectors = stays.filter((each) => !/^\[[\w-]+\]$/.test(each));
    const mayStay = (element: Element): boolean => selectors.some((selector) => element.closest(selector));
    const marks = [...this.marks]
      .filter(([element]) => element.isConnected && !isShared(element) && !isInSharedPopup(element))
      .flatMap(([element, earlier]) =>
        beyond([...earlier, ...stays], marksOf(element)).map((mark) => `${mark} on ${nameOf(element)}`),
      );
    return [
      ...this.newElements()
        .filter((element) => !selectors.some((selector) => element.matches(selector)))
        .map((element) => `element ${nameOf(element)}`),
      ...marks,
      ...this.newHandlers()
        .filter(([target]) => !(target instanceof Element && !this.marks.has(target) && mayStay(target)))
        .map(([target, name]) => `handler "${name}" on ${nameOf(target)}`),
    ];
  }

  /** Takes the new elements, handlers and classes of the page away, so that they cannot disturb the next example. */
  restore(): void {
    for (const [target, name] of this.newHandlers()) if (name.includes('.')) $(target).off(name);
    $(this.newElements()).remove();
    for (const root of [document.documentElement, document.body])
      for (const name of [...root.classList])
        if (!this.marks.get(root)?.includes(`.${name}`)) root.classList.remove(name);
  }

  private targets(): EventTarget[] {
    return [window, document, ...allElements()];
  }
  private newHandlers(): (readonly [EventTarget, string])[] {
    return this.targets().flatMap((target) =>
      beyond(this.handlers.get(target), handlerNames(target)).map((name) => [target, name] as const),
    );
  }
  /** The outermost new elements. One that was drawn again just as it was is not new. */
  private newElements(): Element[] {
    const gone = [...this.markup].filter(([element]) => !element.isConnected).map(([, markup]) => markup);
    return allElements().filter((element) => {
      const parent = element.parentElement;
      if (!parent || this.marks.has(element) || isShared(element) || isInSharedPopup(element)) return false;
      return (this.marks.has(parent) || isShared(parent)) && !gone.includes(element.outerHTML);
    });
  }
}
