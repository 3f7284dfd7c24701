// A page that React draws in strict mode around the library's controls, as the library's README says.
import { StrictMode, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { createRoot } from 'react-dom/client';

/**
 * All values are text, and an empty one means that nothing is given, as with the hours of Valve. A
 * job gets its `list` entry with the first drop on the board; until then it counts as open.
 */
type Job = Readonly<Record<string, string>>;
const JOBS: readonly Job[] = [
  { name: 'Pump', country: 'Germany', site: 'Kiel', day: '4/3/2031', load: '30', hours: '2', plan: 'a.pdf' },
  { name: 'Valve', country: 'France', site: 'Lille', day: '5/6/2031', load: '80', hours: '', plan: '' },
];
/**
 * The keys are the choices for the country. The order of the sites matters, because a change of
 * country picks the first one.
 */
const SITES: Readonly<Record<string, readonly string[]>> = {
  France: ['Lille', 'Nantes'],
  Germany: ['Bremen', 'Kiel'],
};
/**
 * Each key becomes the id and name of an input in the form, and each value the class that marks it
 * for its control.
 */
const INPUTS = { day: 'datepicker', load: 'slider', hours: 'spinbox' };

/** Starts the controls of a part with it, and ends them with it. */
function usePart(start: (part: JQuery) => void) {
  const ref = useRef<HTMLDivElement>(null);
  // The effect below has no dependencies, so it keeps to the `start` of the first render. Such a
  // function sees the props and state of that render only; newer values must reach it through a
  // ref or a state updater.
  const first = useRef(start);
  // In development, strict mode runs this, cleans up and runs it again on the same elements, so
  // `start` has to work a second time after `destroy`.
  useLayoutEffect(() => {
    const part = $(ref.current ?? []);
    part.initialize();
    first.current(part);
    // The `.page` handlers go first, so that nothing `destroy` may trigger reaches them, and a
    // second start does not bind them twice.
    return () => void part.off('.page').destroy();
  }, []);
  return ref;
}

interface OverviewProps {
  readonly jobs: readonly Job[];
  readonly open: (name: string) => void;
  readonly change: (jobs: readonly Job[]) => void;
}
/** A table, a board of two lists, and a tab for each job. */
function Overview({ jobs, open, change }: OverviewProps) {
  const ref = usePart((part) => {
    const columns = ['name', 'site', 'load', 'hours'].map((field) => ({ id: field, field, name: field }));
    // The table gets copies of the jobs, so whatever it writes into its rows stays out of React's
    // state.
    const dataset = jobs.map((job) => ({ ...job }));
    const table = part.find('#table').datagrid({ dataset, columns, selectable: 'single' });
    table.on('selected', (_event, [{ data }]) => open(data.name));
    const board = part.find('#open').arrange();
    // The lists are read back from the page after a drop. With Valve dropped on the second list,
    // its text contains "Valve", so Valve becomes done and Pump stays open. The test is for
    // contained text, so no job's name may be part of another's.
    board.on('arrangeupdate', () => {
      const done = part.find('#done').text();
      change(jobs.map((job) => ({ ...job, list: done.includes(job.name ?? '') ? 'done' : 'open' })));
    });
  });
  return (
    <div ref={ref}>
      <div>
        <div id="table" />
      </div>
      {['open', 'done'].map((list) => (
        <ul
          key={list}
          id={list}
          style={{ minHeight: 100 }}
          data-arrange-connectwith={list === 'open' ? '#done' : undefined}
        >
          {jobs.map(({ name, list: own = 'open' }) => own === list && <li key={name}>{name}</li>)}
        </ul>
      ))}
      <div className="tab-container">
        <ul className="tab-list">
          {jobs.map(({ name }) => (
            <li key={name} className="tab">
              <a href={`#${name}`}>{name}</a>
            </li>
          ))}
        </ul>
      </div>
      <div className="tab-panel-container">
        {jobs.map(({ name, day }) => (
          <p key={name} id={name} className="tab-panel">
            {day}
          </p>
        ))}
      </div>
    </div>
  );
}

interface FormProps {
  readonly job: Job;
  readonly save: (job: Job) => void;
  readonly close: () => void;
}
/** A dialog with the job's fields. */
function Form({ job, save, close }: FormProps) {
  const [entries, setEntries] = useState(job);
  // The Save button is made once, with the first render's closure. Through this ref, which each
  // render refreshes, it still gets the latest entries.
  const latest = useRef(entries);
  latest.current = entries;
  const ref = usePart((part) => {
    const saving = { text: 'Save', isDefault: true, click: () => save(latest.current) };
    part.modal({ trigger: 'immediate', buttons: [{ text: 'Cancel' }, saving] }).on('close.page', close);
    // One delegated handler on the dialog serves all named fields, including options that React
    // draws later.
    part.on('change.page', '[name]', ({ target: { files, name, value } }) => {
      // A new country brings its first site along: Germany sets Bremen. The select then shows the
      // same, as its options are replaced too.
      const more: Job = name === 'country' ? { site: SITES[value]?.[0] ?? '' } : {};
      // A file input gives the name of its file; elsewhere `files` is missing or null and the
      // value counts. The updater form is needed because this closure knows only the first
      // entries.
      setEntries((others) => ({ ...others, ...more, [name]: files?.[0]?.name ?? value }));
    });
  });
  // The fields are uncontrolled: React sets the starting value and then leaves what is shown to
  // the controls.
  const propsOf = (name: string) => ({ id: name, name, defaultValue: job[name] });
  const choices = { country: Object.keys(SITES), site: SITES[entries.country ?? ''] ?? [] };
  return createPortal(
    <div>
      <div className="modal" ref={ref}>
        <div className="modal-content">
          <div className="modal-header" />
          <form className="modal-body">
            {Object.entries(choices).map(([name, options]) => (
              <div className="field" key={name}>
                <label htmlFor={name}>{name}</label>
                <select className="dropdown" {...propsOf(name)}>
                  {options.map((option) => (
                    <option key={option}>{option}</option>
                  ))}
                </select>
              </div>
            ))}
            {Object.entries(INPUTS).map(([name, control]) => (
              <div className="field" key={name}>
                <label htmlFor={name}>{name}</label>
                <input className={control} {...propsOf(name)} />
              </div>
            ))}
            <div className="field">
              <label htmlFor="plan">plan</label>
              <input
                className="fileupload"
                type="file"
                id="plan"
                name="plan"
                ref={(input) => input?.setAttribute('value', job.plan ?? '')}
              />
            </div>
          </form>
          <output hidden>{JSON.stringify(entries)}</output>
        </div>
      </div>
    </div>,
    document.body,
  );
}

/**
 * Holds the jobs and the name of the one in the form. An empty name finds no job, so no form is
 * drawn. Saving replaces the job by identity, then clears the name.
 */
function App() {
  const [jobs, setJobs] = useState(JOBS);
  const [name, open] = useState('');
  const job = jobs.find((each) => each.name === name);
  const save = (saved: Job) => {
    setJobs(jobs.map((each) => (each === job ? saved : each)));
    open('');
  };
  // The key changes with any change to the jobs, so the overview is mounted anew. That gives its
  // controls fresh data, and React never has to reconcile list items that a drop has moved.
  return (
    <>
      <Overview key={JSON.stringify(jobs)} jobs={jobs} open={open} change={setJobs} />
      {job && <Form job={job} save={save} close={() => open('')} />}
    </>
  );
}

const start = () =>
  createRoot(document.querySelector('main') as HTMLElement).render(
    <StrictMode>
      <App />
    </StrictMode>,
  );
// The handler is bound before `initialize`, so the event cannot be missed, and `one` keeps a later
// event from creating a second root.
$('body').one('initialized', start).initialize('en-US');
