/*
 * Turns the parts of an as-built structure into tree nodes and draws their titles. nodeOfPart
 * walks down the children and passes the same onPick to each title. A title shows the part's
 * lines, meters and state, and where the part has an action it adds a menu button that reports
 * this action through onPick.
 */
import './PartTitle.css';
import { useState } from 'react';
import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { OverflowPopup } from 'tavrin-common/ui/kit/popups/OverflowPopup';
import { text } from 'tavrin-common/ui/kit/text';
import type { StructureNode } from './StructureDialog';
import type { PositionAction, StructurePart } from './structureTree';

type OnPick = (action: PositionAction) => void;

/** Turns a part and all below it into nodes of the tree view. */
export function nodeOfPart(part: StructurePart, onPick: OnPick): StructureNode {
  const { lines, meters, state } = part;
  // The node repeats in plain values what the title draws, because the dialog searches text and
  // takes the row height from lineCount. Three lines, two meters and a state count as 3 + 1 + 1 =
  // 5, which gives 150 px: meters add one line however many there are. Whatever the title gains
  // must be added here too.
  return {
    title: <PartTitle part={part} onPick={onPick} />,
    topText: lines[0] ?? '',
    text: [...lines, ...(meters ?? []).flatMap(({ value, name }) => [value, name]), state?.text ?? ''].join(
      '',
    ),
    lineCount: lines.length + (meters?.length ? 1 : 0) + (state ? 1 : 0),
    expanded: part.expanded,
    children: part.children.map((child) => nodeOfPart(child, onPick)),
  };
}

function PartTitle({ part, onPick }: { part: StructurePart; onPick: OnPick }) {
  const {
    lines: [first, ...others],
    meters,
    state,
    action,
  } = part;
  const title = (
    <div className={part.isJobEquipment ? 'asBuiltComponent asBuiltSerializedEquipment' : 'asBuiltComponent'}>
      <b>{first}</b>
      {[...others.entries()].map(([at, line]) => (
        <p key={at} className="note">
          {line}
        </p>
      ))}
      {meters && meters.length > 0 && (
        <div className="asBuiltMeters">
          {meters.map(({ name, value }) => (
            <p key={name} className="note">
              <b>{value}</b>
              <br />
              {name}
            </p>
          ))}
        </div>
      )}
      {state && <p className={state.className}>{state.text}</p>}
    </div>
  );
  // The main equipment and positions with a PlaceHolder other than 0 have no action, so they get
  // the bare title.
  if (!action) return title;
  // A position that isn't enabled keeps its button, but disabled and under a class of its own.
  // With the feature switched off, the button's container stays empty.
  return (
    <div
      className={
        action.row.Enabled ? 'asBuiltComponentContainer' : 'asBuiltComponentContainer asBuiltDisabled'
      }
    >
      {title}
      <div className="asBuiltMoreButton">
        {IsFeatureEnabled('AsBuiltRemoveAndInstall') && (
          <ActionButton action={action} position={first ?? ''} onPick={onPick} />
        )}
      </div>
    </div>
  );
}

function ActionButton({
  action,
  position,
  onPick,
}: {
  action: PositionAction;
  position: string;
  onPick: OnPick;
}) {
  // The clicked button is both the place where the menu is anchored and the sign that it is open;
  // undefined closes it.
  const [anchor, setAnchor] = useState<Element>();
  // The position is part of the label, so that the equal icons in the tree can be told apart by
  // name.
  const label = `${text('Label_More', 'More')}: ${position}`;
  return (
    <>
      <IconButton
        source="#icon-more"
        className="tc-icon-button"
        label={label}
        isDisabled={!action.row.Enabled}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      {anchor && (
        <OverflowPopup
          anchor={anchor}
          side="right"
          label={label}
          className="asBuilt-popup-menu"
          onClose={() => setAnchor(undefined)}
        >
          <button type="button" name="action" onClick={() => onPick(action)}>
            {action.code === AsBuiltTransactionCodes.Install
              ? text('Label_AsBuilt_Install', 'Install')
              : text('Label_AsBuilt_Remove', 'Remove')}
          </button>
        </OverflowPopup>
      )}
    </>
  );
}
