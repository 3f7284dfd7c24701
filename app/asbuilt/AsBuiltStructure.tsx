/*
 * Draws what the model's state says and sends every action back to the model; it keeps no state of
 * its own. The tree is always there, the meter dialog comes on top while `readings` is set, and
 * refusals appear above both while their list has entries.
 */
import type { AsBuiltModel } from './AsBuiltModel';
import {
  AsBuiltStructureMetersDialog,
  AsBuiltStructureMetersMessageDialog,
} from './meters/AsBuiltStructureMetersDialog';
import { AsBuiltStructureModalDialog } from './tree/AsBuiltStructureModalDialog';

/** The tree of the main equipment, and over it the meter readings of a removal or installation. */
export function AsBuiltStructure({ model }: { model: AsBuiltModel }) {
  // `readings` also decides who shows the work in progress: while it is set, the tree is not
  // marked busy, even if `isBusy` is true.
  const { tree, isLoading, hasFailed, isBusy, filter, readings, refusals } = model.state;
  return (
    <>
      <AsBuiltStructureModalDialog
        tree={tree}
        filter={filter}
        isLoading={isLoading}
        hasFailed={hasFailed}
        isBusy={isBusy && !readings}
        onPick={(action) => void model.pick(action)}
        onApplyFilter={(chosen) => model.applyFilter(chosen)}
        onRefresh={() => void model.refresh()}
        onClose={() => model.close()}
      />
      {readings && (
        <AsBuiltStructureMetersDialog
          readings={readings}
          onEnter={(meter, reading) => model.enterReading(meter, reading)}
          onSave={() => void model.saveReadings()}
          onCancel={() => void model.cancelReadings()}
          onSkip={() => void model.skipReadings()}
        />
      )}
      {refusals.length > 0 && (
        <AsBuiltStructureMetersMessageDialog messageList={refusals} onClose={() => model.dismissRefusals()} />
      )}
    </>
  );
}
