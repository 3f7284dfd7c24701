import { useState } from 'react';
import { text } from 'tavrin-common/ui/kit/text';
import type { AsBuiltModel } from './AsBuiltModel';
import {
  AsBuiltStructureMetersDialog,
  AsBuiltStructureMetersMessageDialog,
} from './meters/AsBuiltStructureMetersDialog';
import { FilterButton } from './tree/FilterButton';
import { nodeOfPart } from './tree/PartTitle';
import { StructureDialog } from './tree/StructureDialog';

/** The tree of the main equipment, and over it the meter readings of a removal or installation. */
export function AsBuiltStructure({ model }: { model: AsBuiltModel }) {
  const { tree, isLoading, isBusy, filter, readings, refusals } = model.state;
  // The branches stay as the technician has opened them until another tree comes.
  const fresh = () => ({ tree, forest: tree ? [nodeOfPart(tree, (action) => void model.pick(action))] : [] });
  const [shown, setShown] = useState(fresh);
  if (shown.tree !== tree) setShown(fresh());

  return (
    <>
      <StructureDialog
        title={text('Label_AsBuiltStructure')}
        emptyText={text('Label_AsBuildNotCreated', 'As build structure has not been created.')}
        buttons={<FilterButton applied={filter} onApply={(chosen) => model.applyFilter(chosen)} />}
        forest={isLoading ? undefined : shown.forest}
        isBusy={isBusy && !readings}
        onForestChange={(forest) => setShown({ tree, forest })}
        onRefresh={() => void model.refresh()}
        onClose={() => model.close()}
      />
      {readings && (
        <AsBuiltStructureMetersDialog
          readings={readings}
          onEnter={(meter, reading) => model.enterReading(meter, reading)}
          onSave={() => void model.saveReadings()}
          onCancel={() => void model.cancelReadings()}
        />
      )}
      {refusals.length > 0 && (
        <AsBuiltStructureMetersMessageDialog messageList={refusals} onClose={() => model.dismissRefusals()} />
      )}
    </>
  );
}
