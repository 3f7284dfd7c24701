import { appDoes } from '../../common/facts/application';
import type { EntityRecord } from '../../common/records/uploads';
import { DefaultNotebookStore } from '../../stores/DefaultNotebookStore';
import { Section } from '../kit/layout/Section';
import { text } from '../kit/text';
import type { ControlProps } from './controlTypes';
import { NotebookTextArea } from './NotebookTextArea';
import { chaptersOf, notesIn } from './text/notebookChapters';

export interface NotebookChapterSelectorProps extends ControlProps {
  /** The codes of the chapters. */
  codeGroup?: readonly EntityRecord[];
  mainTableId?: string;
  /** Decides in place of `isReadOnly`: writing takes both rights. */
  notebookPermission?: { readonly Create?: unknown; readonly Update?: unknown } | null;
  /** The field and chapter that are to have the focus. */
  controlLocation?: {
    readonly groupIndex: number;
    readonly sectionIndex: number;
    readonly fieldsIndex: number;
    readonly defaultNotebook?: unknown;
  } | null;
  /** The field's own place in the form: in its section, its tab, and the section's in that tab. */
  index?: number;
  dataGroupIndex?: number;
  dataSectionIndex?: number;
}

/** The code of the chapter that was asked for, if that was in this field. */
function askedChapter({ controlLocation: at, ...own }: NotebookChapterSelectorProps): unknown {
  const isHere =
    at &&
    at.groupIndex === own.dataGroupIndex &&
    at.sectionIndex === own.dataSectionIndex &&
    at.fieldsIndex === own.index;
  return isHere ? at.defaultNotebook : undefined;
}

/** A record's notes, with a section for each chapter where there are several. */
export function NotebookChapterSelector(props: NotebookChapterSelectorProps) {
  const { controlName, value, codeGroup = [], mainTableId = '', notebookPermission: rights } = props;
  const isReadOnly = rights ? !(rights.Create && rights.Update) : props.isReadOnly;
  const defaultCodeId = DefaultNotebookStore.getEntityDefaultNotebook(mainTableId);
  const chapters = chaptersOf(controlName, value, codeGroup, defaultCodeId);
  const notes = notesIn(value);
  const asked = askedChapter(props);
  const area = { ...props, className: undefined, isReadOnly, hasErrorMessage: Boolean(notes?.[0]?.error) };

  return (
    <div className={`notebook-chapters ${props.className ?? ''}`.trim()}>
      {appDoes('tellsNotebookRights') && isReadOnly && (
        <p className="note notebook-permission">
          {text('Label_NotEnoughCreateNotebookPermission', 'You may not create notes here')}
        </p>
      )}
      {chapters.length > 1 ? (
        chapters.map(({ codeId, title, ...own }, place) => (
          <Section key={codeId} title={title} isCollapsible isOpen={asked ? codeId === asked : place === 0}>
            <NotebookTextArea {...area} {...own} id={undefined} shouldFocus={codeId === asked} />
          </Section>
        ))
      ) : (
        <NotebookTextArea
          {...area}
          controlName={chapters[0]?.controlName ?? controlName}
          value={notes ? notes[0]?.Notebook : value}
          shouldFocus={Boolean(props.controlLocation)}
        />
      )}
    </div>
  );
}
