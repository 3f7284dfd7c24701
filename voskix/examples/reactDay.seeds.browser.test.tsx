// Days on a page that React draws in strict mode: records in a table, and each in a dialog.
import $ from 'jquery';
import { createElement, StrictMode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal, flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';
import { controlOf } from '../core/Control';
import type { Row } from '../datagrid/Datagrid';
import { formatters } from '../datagrid/formatters';
import type { ModalButton } from '../overlays/modal/Modal';
import { asRow, asValues, columnsOf, shownInCells, someKinds, stepsInCells } from './testing/cells';
import { testDays } from './testing/days';
import { FIELDS, isTyped, read } from './testing/fields';
import { Person, type Values } from './testing/Person';

/** A field as React draws it, with its first value. */
function Field({ kind, value }: { readonly kind: string; readonly value: string }) {
  // Parses the markup of the kind and builds each of its elements anew for React, with the same
  // attributes and options. `class` is taken out because React calls it `className`.
  const elements = [...$(FIELDS[kind]?.markup ?? '')].map(({ localName, attributes, children }, index) => {
    const {
      class: className,
      multiple,
      ...given
    } = Object.fromEntries([...attributes].map((each) => [each.name, each.value]));
    const isList = multiple !== undefined;
    // The first value goes in by one of three ways: as HTML into an editor, as a check mark on an
    // element with a `value` of its own, or as the default of any other. A list gets its value
    // split, "a,b" becoming two choices. As these are defaults only, React does not write over
    // later entries.
    const first =
      className === 'editor'
        ? { dangerouslySetInnerHTML: { __html: value } }
        : given.value
          ? { defaultChecked: value === given.value }
          : { defaultValue: isList ? value.split(',') : value };
    const options = [...children].map(({ textContent }) => <option key={textContent}>{textContent}</option>);
    // The first element gets the bare kind as its id, which the label refers to. The next one gets
    // the kind followed by 1.
    const names = { key: index, id: `${kind}${index || ''}`, name: kind };
    return createElement(
      localName,
      { ...given, ...first, ...names, className, multiple: isList },
      ...options,
    );
  });
  return (
    <div className="field" data-kind={kind}>
      <label htmlFor={kind}>{kind}</label>
      {elements}
    </div>
  );
}

/** Starts the controls of a part with it, and ends them with it. */
function usePart(start: (part: JQuery) => void) {
  const ref = useRef<HTMLDivElement>(null);
  // Keeps the function of the first render. What `start` closes over is therefore never renewed,
  // and anything that changes later has to be read through a ref.
  const first = useRef(start);
  // Strict mode in development runs this, its clean-up and this again on the same elements, so a
  // part must be able to start once more after `destroy`. As a layout effect it also runs before
  // the effects made with `useEffect`.
  useLayoutEffect(() => {
    const part = $(ref.current ?? []);
    part.initialize();
    first.current(part);
    // The page's own handlers go first, so that nothing set off by `destroy` calls back into a
    // part that is going away.
    return () => void part.off('.page').destroy();
  }, []);
  return ref;
}

interface DialogProps {
  readonly record: Values;
  readonly save: (record: Values) => void;
  readonly close: () => void;
}
function Dialog({ record, save, close }: DialogProps) {
  const [entries, setEntries] = useState(record);
  const latest = useRef(entries);
  // The button below is made once, with the entries of the first render in its closure. Through
  // this ref it saves those of the latest render.
  latest.current = entries;
  const ref = usePart((part) => {
    const saving: ModalButton = {
      ...{ text: 'Save', isDefault: true },
      click(_event, modal) {
        save(latest.current);
        modal.close();
      },
    };
    // Both buttons lead to `close` by way of `afterclose`. Only Save hands the entries on, so
    // those of a cancelled dialog vanish with its state.
    part.modal({ trigger: 'immediate', buttons: [{ text: 'Cancel' }, saving] }).on('afterclose.page', close);
    part.on('change.page', '[name]', ({ currentTarget }) => {
      const name = $(currentTarget).attr('name') ?? '';
      // Builds on the state handed in, not on `entries`, so that several changes before the next
      // render all count.
      setEntries((others) => ({ ...others, [name]: read($(currentTarget)) }));
    });
  });
  // React puts the outer div into the body and takes it out again, not the modal's own element.
  return createPortal(
    <div>
      <div className="modal" ref={ref}>
        <div className="modal-content">
          <div className="modal-header" />
          <form className="modal-body">
            {Object.keys(FIELDS).map(
              (kind) => kind in record && <Field key={kind} kind={kind} value={record[kind] ?? ''} />,
            )}
          </form>
        </div>
      </div>
    </div>,
    document.body,
  );
}

interface TableProps {
  readonly records: readonly Values[];
  readonly change: (id: unknown, entry: Row) => void;
  readonly open: (id: unknown) => void;
}
/**
 * The grid is made once, with columns from the keys of the first record. Its changes go up through
 * `change`, and the new records come back down as a dataset.
 */
function Table({ records, change, open }: TableProps) {
  const ref = usePart((part) => {
    const columns = columnsOf(Object.keys(records[0] ?? {}));
    columns.push({
      ...{ id: 'edit', text: 'Edit', width: 100, formatter: formatters.Button },
      click: (_event, [{ item }]) => open(item?.id),
    });
    part.find('#table').datagrid({ columns, dataset: records.map(asRow), editable: true });
    part.on('cellchange.page', (_event, { rowData, column, value }) =>
      change(rowData.id, { [column.field]: value }),
    );
  });
  // Finds the grid already made, since layout effects run first. It runs again whenever `records`
  // is another array, as after each change.
  useEffect(() => void controlOf($('#table'), 'datagrid')?.updateDataset(records.map(asRow)), [records]);
  return (
    <div ref={ref}>
      <div>
        <div id="table" />
      </div>
    </div>
  );
}

/** What the page would send to its server. */
let stored: readonly Values[];
function Page() {
  const [records, setRecords] = useState(stored);
  // Copies the state out at each render, so that the test can compare it with what the person has
  // entered.
  stored = records;
  const [id, open] = useState<unknown>();
  const record = records.find((each) => each.id === id);
  // Replaces the one record with this id and keeps the others as they are. The array is new each
  // time, which makes the table update its grid.
  const change = (changed: unknown, entries: Row): void =>
    setRecords((all) => all.map((each) => (each.id === changed ? { ...each, ...asValues(entries) } : each)));
  return (
    <>
      <Table records={records} change={change} open={open} />
      {record && (
        <Dialog key={record.id} record={record} save={(saved) => change(id, saved)} close={() => open('')} />
      )}
    </>
  );
}

testDays('what is entered in a React page is in its record', 3, (chance) => {
  const { below, oneOf } = chance;
  const person = new Person(chance, someKinds(chance));
  // The page gets a copy. With shared objects, an entry made in the person's records would be in
  // the page's too, and a lost one would go unnoticed.
  stored = structuredClone(person.records);
  $('body').html('<main></main>').initialize('en-US');
  const root = createRoot($('main')[0] as HTMLElement);
  onTestFinished(() => root.unmount());
  // Renders at once, so that the table is there when the steps begin.
  flushSync(() =>
    root.render(
      <StrictMode>
        <Page />
      </StrictMode>,
    ),
  );
  // Searches at the time of the call, and in the visible dialog only, as another may still be
  // fading out.
  const inDialog = (part: string): JQuery => $('.modal.is-visible').find(part);
  return {
    steps: [
      ...stepsInCells(person, chance),
      async () => {
        const record = oneOf(person.records);
        // The expected record changes with each entry, so its former values are set aside for a
        // Cancel.
        const before = { ...record };
        await person.goOn(`"Edit" of ${record.id}`, () =>
          $(`tr:contains(${record.id}) button:contains(Edit)`),
        );
        for (let count = below(4); count > 0; count--) {
          const kind = oneOf(person.kinds);
          await person.enter(record, kind, () => inDialog(`[data-kind="${kind}"]`));
        }
        // Enter in a typed field stands for Save, the default button. The entries therefore stay
        // in the expected record.
        if (isTyped(person.at?.kind) && below(2)) return person.goOnBy('{Enter}');
        const button = oneOf(['Save', 'Cancel']);
        if (button === 'Cancel') Object.assign(record, before);
        await person.goOn(`"${button}"`, () => inDialog(`button:contains(${button})`));
      },
    ],
    facts: () => [
      // The page takes a dialog away once that has faded. Until then it opens none for the same record.
      ['The number of dialogs', $('.modal form').length, 0],
      ...person.facts(stored),
      ...shownInCells(person),
    ],
  };
});
