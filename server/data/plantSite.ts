import { other } from './keys';
import { rows, type Tables } from './rows';

const site = other(871);
const at = (n: number): string => other(3000 + n);

/** The places of the dairy's two pumps. */
export const positions = { ofPump: at(3), ofSecondPump: at(7) } as const;

/**
 * The dairy as a tree of positions. A machine is a leaf below the position at which it stands. Clients find a job's
 * place by `Name`: that of its position, or its machine's number together with the item number.
 */
export const plantSite: Tables = {
  ModelSite: [
    { PrimaryKey: site, ModelSite: 'NORTH-1', Description: 'Northgate Dairy, filling hall', MultiOps: 1 },
  ],
  ModelSitePosition: rows(
    'PrimaryKey HigherPositionID Name ProductNo Description Status',
    [at(1), null, 'HALL', '', 'Filling hall', 'In use'],
    [at(2), at(1), 'LINE2', '', 'Filling line 2', 'In use'],
    [positions.ofPump, at(2), 'LINE2-PUMP', '', 'Pump station', 'In use'],
    [at(4), positions.ofPump, 'P-7', 'PUMP-70', 'Process pump', 'Ready for use'],
    [at(5), at(2), 'LINE2-VALVES', '', 'Valve block', 'In use'],
    [at(6), at(1), 'LINE3', '', 'Filling line 3', 'In reserve'],
    [positions.ofSecondPump, at(6), 'LINE3-PUMP', '', 'Pump station', 'In reserve'],
    [at(8), positions.ofSecondPump, 'P-8', 'PUMP-70', 'Process pump', 'Ready for use'],
    ...Array.from({ length: 11 }, (_, index) => [
      at(20 + index),
      at(5),
      `VALVE-${String(index + 1).padStart(2, '0')}`,
      '',
      `Filling valve ${index + 1}`,
      'In use',
    ]),
  ).map((place) => ({ ...place, ModelSiteID: site, Position: place.Name })),
};
