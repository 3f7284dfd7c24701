/** The choices of a run, all from its seed. */
export class Dice {
  constructor(readonly random: () => number) {}

  chance = (share: number): boolean => this.random() < share;
  /** A whole number from 0 to less than `limit`. */
  below = (limit: number): number => Math.floor(this.random() * limit);
  /** One of a list that is not empty. */
  pick = <T>(list: readonly T[]): T => list[this.below(list.length)] as T;
}
