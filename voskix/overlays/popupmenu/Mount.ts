import $ from 'jquery';
import { UndoStack } from '../../core/UndoStack';
import { comeHome, forgetPlace, moveToBody } from '../../page/away';

const mounts = new WeakMap<HTMLElement, Mount>();

/** A list in its wrapper. Several triggers can share one; the last that leaves restores the page's markup. */
export class Mount {
  readonly wrapper: JQuery;
  readonly preExistingWrapper: boolean;
  readonly changes = new UndoStack();
  /** The newest question for the list's items, whichever trigger has asked it. */
  question: object | undefined;
  private readonly triggers = new Set<JQuery>();

  /** The mount of a list, made at first need. A list that is in no page yet goes after the trigger. */
  static join(list: HTMLElement, trigger: JQuery, toBody: boolean): Mount {
    const known = mounts.get(list);
    const mount = known?.wrapper.is(list.parentElement ?? []) ? known : new Mount(list, trigger, toBody);
    mounts.set(list, mount);
    mount.triggers.add(trigger);
    return mount;
  }
  static isUsed = (list: HTMLElement): boolean => mounts.has(list);

  private constructor(
    private readonly list: HTMLElement,
    trigger: JQuery,
    private readonly toBody: boolean,
  ) {
    const parent = $(list).parent('.popupmenu-wrapper');
    this.preExistingWrapper = parent.length > 0;
    this.wrapper = parent.length ? parent : $('<div class="popupmenu-wrapper">');
    if (parent.length) return;
    if (list.parentElement) this.wrapper.insertBefore(list);
    else this.wrapper.insertAfter(trigger);
    this.wrapper.append(list);
    this.enterBody();
  }

  /** Brings a list there that is shown at the end of the body. It may have gone with its part of the page, and come back. */
  enterBody(): void {
    if (!this.toBody || this.preExistingWrapper || this.wrapper.parent().is('body')) return;
    for (const wrapper of this.wrapper) moveToBody(wrapper);
  }
  /** Makes the wrapper's present place the one that the list goes back to. */
  notePlace(): void {
    for (const wrapper of this.wrapper) forgetPlace(wrapper);
  }
  /** Puts the list back where it stood. */
  putBack(): void {
    for (const wrapper of this.wrapper) comeHome(wrapper);
    this.wrapper.before(this.list);
  }

  /** Gives the trigger that still uses the list, if there is one. */
  leave(trigger: JQuery): JQuery | undefined {
    this.triggers.delete(trigger);
    const [other] = this.triggers;
    if (other) return other;
    const { list, wrapper } = this;
    if (mounts.get(list) === this) mounts.delete(list);
    this.changes.unwind();
    if (this.preExistingWrapper) return undefined;
    // A list that its owner has taken away stays away.
    if (wrapper.is(list.parentElement ?? []) && wrapper.parent().length) {
      const searchField = trigger.siblings('.searchfield').first();
      if (searchField.length) searchField.after(list);
      else this.putBack();
    }
    if (wrapper.is(list.parentElement ?? [])) list.remove();
    this.notePlace();
    wrapper.remove();
    return undefined;
  }

  /** Sets attributes until the last trigger leaves. Null removes one. */
  setAttr(target: JQuery, values: Readonly<Record<string, string | null>>): void {
    for (const element of target)
      for (const [name, value] of Object.entries(values))
        if (element.getAttribute(name) !== value) this.changes.setAttribute(element, name, value);
  }
  /** Adds or removes classes until the last trigger leaves. */
  setClass(target: JQuery, names: string, isOn = true): void {
    for (const element of target)
      for (const name of names.match(/\S+/g) ?? [])
        if (element.classList.contains(name) !== isOn) this.changes.setClass(element, name, isOn);
  }
  /** Keeps added markup until the last trigger leaves. */
  own(markup: JQuery): void {
    this.changes.push(() => void markup.remove());
  }
  /** Puts nodes into a new element until the last trigger leaves. */
  wrap(nodes: JQuery<Node>, markup: string): JQuery {
    const cover = $(markup);
    nodes[0]?.parentNode?.insertBefore(cover[0] as Node, nodes[0]);
    cover.append(nodes as JQuery);
    this.changes.push(() => void cover.before(cover.contents() as JQuery).remove());
    return cover;
  }
}
