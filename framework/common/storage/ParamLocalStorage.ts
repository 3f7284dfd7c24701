import type { ParamMap } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import { storedJson } from './LocalStore';

/** The stack of parameters. Each level is a JSON text of its own, the top one last. */
const stack = storedJson<readonly string[]>('KEY_PARAMS_STACK_STORAGE', []);

const NO_PARAMS: Required<ParamMap> = {
  P0: null,
  P1: null,
  P2: null,
  P3: null,
  P4: null,
  P5: null,
  P6: null,
  P7: null,
  P8: null,
  P9: null,
  PA: null,
  PB: null,
  PC: null,
  PD: null,
};

const level = (fromTop: number): Required<ParamMap> => ({
  ...NO_PARAMS,
  ...(StringUtils.isJson(stack.get().at(-fromTop)) as ParamMap | undefined),
});

/** What a record's child lists are filtered by; opening a record within another adds a level. */
export const ParamLocalStorage = {
  getAllParams: (): Required<ParamMap> => level(1),
  getAllPrevParams: (): Required<ParamMap> => level(2),
  /** P0 of the top level as a text: in a job and its lines, the assignment's id. */
  getParentKey: (): string => String(level(1).P0 ?? ''),

  /** Lays the parameters over those of the top level, which stays below them when `push` is set. */
  addParams(params: ParamMap, push = false): void {
    const levels = stack.get();
    const top = JSON.stringify({ ...level(1), ...params });
    stack.set([...(push ? levels : levels.slice(0, -1)), top]);
  },
  popParamsStackTop(): void {
    const levels = stack.get();
    if (levels.length) stack.set(levels.slice(0, -1));
  },
  /** How many records are open, each within the one before; 0 before the first has parameters. */
  countLevels: (): number => stack.get().length,
  clearStorage: stack.clear,
};
