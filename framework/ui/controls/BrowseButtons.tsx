/*
 * Shows the name of a related record as a locked value, with buttons that depend on the user's
 * rights. Rights and related records both come in through the props, keyed by column ID. If the
 * rights are missing at the start, the callback is told which relation needs them, and the buttons
 * appear once the parent passes them in.
 */
import { useEffect, useEffectEvent } from 'react';
import type { EntityRecord } from '../../common/records/uploads';
import { BrowseControlService } from '../../services/BrowseControlService';
import { IconButton } from '../kit/buttons/IconButton';
import { text } from '../kit/text';
import { LockedValue } from './ControlFrame';

/** Which relation a field stands for. */
export interface Relation {
  columnId: string;
  browseType?: string;
  subtableId1?: string;
  subtableId2?: string;
}
export interface RelatedRecord {
  readonly tableName?: string;
  readonly relEntityObject?: EntityRecord | null;
}
type ByColumnId<T> = Readonly<Partial<Record<string, T>>> | null;

export interface BrowseButtonsProps extends Relation {
  label?: string;
  className?: string;
  permission?: ByColumnId<{ readonly canBrowse?: boolean; readonly canDelete?: boolean }>;
  overrideValue?: ByColumnId<RelatedRecord>;
  /** Is called once, at the start, when the rights for this relation are not known yet. */
  callback?: (relation: Relation) => void;
}

/**
 * A contact is named by first name and surname, other records by their name. Missing parts join as
 * empty text and are trimmed away, so no record gives an empty name.
 */
function nameOf({ tableName, relEntityObject: record }: RelatedRecord = {}): string {
  const parts = tableName === 'Contact' ? [record?.FirstName, record?.Surname] : [record?.Name];
  return parts.join(' ').trim();
}

/** The name of a related record, with buttons that open it, remove the relation and look for another. */
export function BrowseButtons(props: BrowseButtonsProps) {
  const { columnId, browseType, subtableId1, subtableId2, label, className } = props;
  const rights = props.permission?.[columnId];
  const askForRights = useEffectEvent(() => {
    if (!rights) props.callback?.({ browseType, columnId, subtableId1, subtableId2 });
  });
  // The empty dependency list limits this to the mount: a later change of column does not ask
  // again.
  useEffect(() => askForRights(), []);

  const name = nameOf(props.overrideValue?.[columnId]);
  const button = (kind: string, icon: string, word: string, act: (columnId: string) => void) => (
    <IconButton
      name={`button-${kind}`}
      source={`#icon-${icon}`}
      label={`${word} ${label ?? ''}`.trim()}
      onClick={() => act(columnId)}
    />
  );
  const { openRelatedEntity, deleteRelatedEntity, browseRelatedEntities } = BrowseControlService;
  // Opening and removing need a related record, so they depend on its name; browsing is offered
  // without one. Without the right to browse there are no buttons, even if deleting is allowed.
  const buttons = rights?.canBrowse && (
    <>
      {name && button('drillback', 'launch', text('Button_Open', 'Open'), openRelatedEntity)}
      {name &&
        rights.canDelete &&
        button('delete-relation', 'close', text('Label_Remove', 'Remove'), deleteRelatedEntity)}
      {button('browse', 'search-list', text('Button_Browse', 'Browse'), browseRelatedEntities)}
    </>
  );
  return (
    <LockedValue
      control={{ controlName: columnId, label, className }}
      text={name}
      valueClassName="browse-control-text"
      buttons={buttons}
    />
  );
}
