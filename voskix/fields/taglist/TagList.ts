import { Control, control, controlOf } from '../../core/Control';
import { hasNoFocus } from '../../core/focus';
import { Tag, type TagSettings } from '../tag/Tag';
import './TagList.css';

export type TagItem = Tag | Partial<TagSettings>;
export interface TagListSettings {
  /** The tags, as records or instances. Tags that stand in the markup take their place. */
  tags: readonly TagItem[];
}
export const TAG_LIST_DEFAULTS: TagListSettings = { tags: [] };

/** An ordered set of tags, which keeps the focus among them when one is dismissed. */
@control('taglist', TAG_LIST_DEFAULTS, {
  selector: '.tag-list',
  bare: 'TagList base element must be defined',
})
export class TagList extends Control<TagListSettings, HTMLElement> {
  tags: Tag[] = [];

  constructor(element: HTMLElement, given?: Partial<TagListSettings>) {
    super(element, given);
    const found = [...element.querySelectorAll<HTMLElement>('.tag')];
    if (found.length) this.settings.tags = found.map((each) => controlOf(each, 'tag') ?? new Tag(each));
  }

  get length(): number {
    return this.tags.length;
  }
  get elements(): HTMLElement[] {
    return this.tags.map((tag) => tag.element);
  }
  /** The setting by which `remove` recognises a tag. */
  getTargetProp(): 'content' {
    return 'content';
  }

  /** The tags that have not been dismissed. */
  override present(): TagListSettings {
    return { tags: this.tags.filter((tag) => !tag.isRemoved) };
  }
  override get isInUse(): boolean {
    return this.element.contains(document.activeElement);
  }
  override build(): void {
    this.tags = [];
    if (Array.isArray(this.settings.tags)) this.add(this.settings.tags);
    this.render();
    this.undo(() => this.removeAll());
  }

  /** Adds tags. One made from a record is in the page at once; an instance comes there with `render`. */
  add(item: TagItem): Tag;
  add(items: readonly TagItem[]): Tag[];
  add(item: TagItem | readonly TagItem[]): Tag | Tag[] {
    if (!item) throw new Error('No object was provided');
    if (Array.isArray(item)) return item.map((each: TagItem) => this.add(each));
    if (!Object.keys(item).length)
      throw new Error('Provided object has no unique keys to use for creation of a Tag.');
    const tag = item instanceof Tag ? item : new Tag(undefined, { ...item, parent: this.element });
    tag.settings.parentAPI = this;
    if (!this.tags.includes(tag)) this.tags.push(tag);
    return tag;
  }
  /** Drops all tags with the item's content, and gives the last one, which the flag also takes out of the page. */
  remove(item: TagItem, leavesPage = false): Tag | undefined {
    const key = this.getTargetProp();
    const content = (item instanceof Tag ? item.settings : item)[key];
    const dropped = this.tags.findLast((tag) => tag.settings[key] === content);
    this.tags = this.tags.filter((tag) => tag.settings[key] !== content);
    if (leavesPage) dropped?.remove();
    return dropped;
  }
  removeAll(): void {
    for (const tag of this.tags) tag.remove();
    this.tags = [];
  }

  render(): void {
    for (const tag of this.tags) {
      if (this.element.contains(tag.element)) tag.render();
      else {
        this.element.append(tag.element);
        tag.updated();
      }
    }
    this.setClass(this.element, 'empty', !this.tags.length);
  }

  /**
   * Focuses the tag at a position, or the nearest one that has not been dismissed, and gives its element.
   * Where that one takes no focus, the first that does gets it.
   */
  focusByIndex(index = 0): HTMLElement | undefined {
    const isShown = (tag: Tag): boolean => !tag.isRemoved;
    const tag = this.tags.slice(0, Math.max(0, index) + 1).findLast(isShown) ?? this.tags.find(isShown);
    const stopIn = (host?: HTMLElement) => host?.querySelector<HTMLElement>('a[href], button[tabindex="0"]');
    (stopIn(tag?.element) ?? stopIn(this.element))?.focus();
    return tag?.element;
  }
  /** Takes a focus that went with a tag, or Tab would begin at the top of a dialog. On the list, Enter removes nothing. */
  holdPlace(): void {
    if (!hasNoFocus()) return;
    this.setAttr(this.element, { tabindex: -1 });
    this.element.focus({ preventScroll: true });
  }
  focusPreviousElement(element: HTMLElement): HTMLElement | undefined {
    if (!(element instanceof HTMLElement)) throw new Error(`${element} is not an HTMLElement`);
    const index = this.elements.indexOf(element);
    if (index < 0) throw new Error(`${element} does not exist within this TagList`);
    return this.focusByIndex(index - 1);
  }
}
