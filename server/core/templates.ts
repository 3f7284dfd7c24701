/*
 * Answers requests for templates with sets of blank records that already refer to each other. The
 * entity and the optional part of the address pick a set, and together draws one new key per table
 * and writes it wherever another table of the set has a column for it. The store is only asked for
 * definitions and blanks.
 */
import type { Demo, Resources } from '../Demo';
import type { DemoTable } from '../data/tables';
import { parameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { Fields } from '../store/Table';

const element = ['ServiceAssignmentElement', 'ServiceAssignmentElementValue'] as const;
/**
 * ServiceAssignment has to stay in front: only the first table of a set receives the
 * InternalStatus.
 */
const order = [
  'ServiceAssignment',
  'ServiceAssignmentElement',
  'ServiceOrderHead',
  'ServiceOrderHeadAddress',
  'ServiceAssignmentElementValue',
] as const;

/** New records that belong together, by what is to be made; an internal status tells the three kinds apart. */
const sets: Readonly<Record<string, { tables: readonly DemoTable[]; first?: Fields }>> = {
  'ServiceAssignment/WorkOrder': { tables: order, first: { InternalStatus: 20 } },
  'ServiceAssignment/WorkRequest': { tables: order, first: { InternalStatus: 3 } },
  'ServiceAssignment/': { tables: ['ServiceAssignment', ...element], first: { InternalStatus: 0 } },
  'ServiceLine/': { tables: ['ServiceLine', 'ServiceLineAddress'] },
};

function together({ store, newId }: Demo, tables: readonly DemoTable[], first: Fields) {
  // All keys are drawn before the first record is built, so a table can link to one that comes
  // later in the list. The element's blank and the ServiceAssignmentID column of
  // ServiceAssignmentElement thus get matching keys.
  const keys: Fields = Object.fromEntries(tables.map((name) => [`${name}ID`, newId()]));
  return tables.map((name, index) => {
    const { definition } = store.table(name);
    const links = Object.fromEntries(
      Object.entries(keys).filter(([column]) => definition.columns.includes(column)),
    );
    const blank = store.table(name).blank(String(keys[`${name}ID`]));
    return { TableID: definition.id, Value: { ...blank, ...links, ...(index === 0 && first) } };
  });
}

/** Empty records from which the app makes new ones, also offline. Nothing is stored. */
export const templates: Resources = (server, demo) => {
  server.get('/:entity/CreateMultiple/:part?', (c) => {
    const { entity, part = '' } = c.req.param();
    const set = sets[`${entity}/${part}`];
    if (!set) throw new Refusal(404, `There are no templates for ${entity} ${part}`);
    // A missing or unreadable LineType becomes NaN, which is falsy like 0, so the blank's own
    // value stays.
    const lineType = Number(parameter(c, 'LineType'));
    return c.json(
      together(demo, set.tables, {
        ...set.first,
        ...(entity === 'ServiceLine' && lineType && { LineType: lineType }),
      }),
    );
  });
};
