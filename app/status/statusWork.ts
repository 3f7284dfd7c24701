import { Followable } from 'tavrin-common/ui/kit/follow';

/**
 * The assignments whose status is being changed, from the choice to the last dialog. A card that has scrolled away and
 * back has another model, so the models cannot keep this. What a list does behind the scenes stands back meanwhile.
 */
class StatusWork extends Followable {
  readonly #keys = new Set<string>();

  get isUnderWay(): boolean {
    return this.#keys.size > 0;
  }

  /** Gives the function that ends the work; nothing when other work on the assignment runs. */
  begin(assignmentId: string): (() => void) | undefined {
    const key = assignmentId.toUpperCase();
    if (this.#keys.has(key)) return undefined;
    this.#keys.add(key);
    this.changed();
    return () => {
      this.#keys.delete(key);
      this.changed();
    };
  }

  /** Resolves when none is under way. */
  ended(): Promise<void> {
    return new Promise((resolve) => {
      const check = (): void => {
        if (this.isUnderWay) return;
        endFollowing();
        resolve();
      };
      const endFollowing = this.subscribe(check);
      check();
    });
  }
}
export const statusWork = new StatusWork();
