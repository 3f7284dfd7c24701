export type Job = { id: number; name: string; site: string; hours: number };

/** What a grid of jobs has to show, worked out in the plainest way and without any of the grid's code. */
export class JobTable {
  page = 1;
  isGrouped = false;
  readonly selected = new Set<number>();
  readonly jobs: Job[];
  readonly #originals: readonly Job[];
  readonly #pageSize: number;
  #sort = { field: '', way: 1 };
  #filterName = '/';
  /** A filter judges the rows when it is applied: a row does not vanish under the hand that edits it. */
  #hidden = new Set<Job>();

  constructor(jobs: Job[], pageSize: number) {
    this.jobs = structuredClone(jobs);
    this.#originals = structuredClone(jobs);
    this.#pageSize = pageSize;
  }

  get passing(): Job[] {
    return this.jobs.filter((job) => !this.#hidden.has(job));
  }
  /** The rows of each group, or each row alone. */
  get units(): Job[][] {
    if (!this.isGrouped) return this.passing.map((job) => [job]);
    const sites = [...new Set(this.jobs.map(({ site }) => site))];
    return sites
      .map((site) => this.passing.filter((job) => job.site === site))
      .filter(({ length }) => length);
  }
  get pages(): number {
    return Math.max(1, Math.ceil(this.units.length / this.#pageSize));
  }
  get shown(): Job[] {
    this.page = Math.min(this.page, this.pages);
    return this.units.slice((this.page - 1) * this.#pageSize, this.page * this.#pageSize).flat();
  }

  sortBy(field: keyof Job): void {
    const way = this.#sort.field === field ? -this.#sort.way : 1;
    this.#sort = { field, way };
    this.jobs.sort(
      (one, other) => way * (Number(one[field] > other[field]) - Number(one[field] < other[field])),
    );
  }
  /** Another filter than the one before goes to the first page. */
  filter(name: string, passes: (job: Job) => boolean): void {
    if (name !== this.#filterName) this.page = 1;
    this.#filterName = name;
    this.#hidden = new Set(this.jobs.filter((job) => !passes(job)));
  }
  /** Selects all that pass, or none when any row is selected. */
  toggleAll(): void {
    if (this.selected.size) this.selected.clear();
    else for (const { id } of this.passing) this.selected.add(id);
  }
  /** Changes one field, and gives the text to type for it. */
  edit(job: Job, change: Partial<Job>): string {
    Object.assign(job, change);
    return Object.values(change).join();
  }
  isDirty(job: Job, field: keyof Job): boolean {
    return job[field] !== this.#originals[job.id]?.[field];
  }
}
