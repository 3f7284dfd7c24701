/** Where the markup of a tree has changed since its records were read, whoever has changed it. */
export class Changes {
  private readonly places = new Set<Node>();
  private readonly arrived = new Set<Element>();
  private readonly observer = new MutationObserver((records) => this.note(records));

  constructor(private readonly root: HTMLElement | undefined) {}

  /** Begins anew, once the whole markup has been read. */
  restart(): void {
    this.stop();
    if (this.root)
      this.observer.observe(this.root, {
        subtree: true,
        childList: true,
        characterData: true,
        attributeFilter: ['class', 'id', 'href', 'data-automation-attributes'],
      });
  }
  stop(): void {
    this.observer.disconnect();
    this.places.clear();
    this.arrived.clear();
  }
  /** Counts a node as changed that has not: its record was. */
  add(place: Node | undefined): void {
    if (place) this.places.add(place);
  }

  /** Hands the changes over: the items that are others now, and those of them that must be read with all they hold. */
  take(): { changed: Set<Element>; arrived: Set<Element>; isTopChanged: boolean } {
    this.note(this.observer.takeRecords());
    const taken = {
      changed: this.itemsOf(this.places),
      arrived: this.itemsOf(this.arrived),
      isTopChanged: this.places.has(this.root as Node),
    };
    this.places.clear();
    this.arrived.clear();
    return taken;
  }

  private itemsOf(nodes: ReadonlySet<Node>): Set<Element> {
    const items = new Set<Element>();
    for (const node of nodes) {
      const item = (node instanceof Element ? node : node.parentElement)?.closest('li');
      if (item && this.root?.contains(item)) items.add(item);
    }
    return items;
  }
  private note(records: readonly MutationRecord[]): void {
    for (const { target, addedNodes } of records) {
      this.places.add(target);
      // An item that gets or loses its link is a node of its list, or none, from then on.
      if (target.nodeName === 'LI') this.add(target.parentNode ?? undefined);
      for (const node of addedNodes)
        if (node instanceof HTMLLIElement || node instanceof HTMLUListElement) this.arrived.add(node);
    }
  }
}
