/** Columns whose default value was worked out: it is not set again when the field is drawn again. */
const evaluated = new Set<string>();

export const EditModeDefaultValueStore = {
  addEvaluatedColumn: (columnName: string): void => void evaluated.add(columnName),
  isEvaluatedColumn: (columnName: string): boolean => evaluated.has(columnName),
  clear: (): void => evaluated.clear(),
};
