/*
 * Chooses between the material search and the usual screen of a record, both working on one model
 * made from the path. For the usual screen it derives from the model's state and the width of the
 * window whether the left panel, the record or both are drawn.
 */
import { useModel } from 'tavrin-common/ui/kit/follow';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import { readDetailPath } from '../base/navigation/detailRoute';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { AddMaterial } from './AddMaterial';
import { ChildDetailContent } from './ChildDetailContent';
import { bodyOf, isCreationScreen } from './composition';
import { DetailBody } from './DetailBody';
import { DetailModel } from './DetailModel';
import { ChildDetailHeader } from './header/ChildDetailHeader';
import { AssignmentNotice } from './notices/AssignmentNotice';
import { LeftPanel } from './panel/LeftPanel';
import { SubHeader } from './panel/SubHeader';

/** The screen of the record that the path names. Another path is another screen. */
export function ChildDetail() {
  const model = useModel(
    () => new DetailModel(readDetailPath(RouterAPI.history.location.pathname) ?? { mainTableId: '' }),
  );
  const body = bodyOf(model.route, model.state.shown);
  // The back button is bound inside RecordScreen, so the material search, which leaves in its own
  // way, never binds it to the model's goBack.
  return body === 'material' ? <AddMaterial model={model} /> : <RecordScreen model={model} />;
}

function RecordScreen({ model }: { model: DetailModel }) {
  useBackButton(() => void model.goBack());
  const isWide = useIsWide();
  const { route, state } = model;
  const body = bodyOf(route, state.shown);
  const hasPanel = Boolean(state.panel.list) && !isCreationScreen(route) && body !== 'removeInstall';
  // On a narrow screen the panel and the record take turns: a visible panel hides the record, but
  // an open edit brings the record back even while isVisible is still true. On a wide one both are
  // drawn.
  const isPanelAlone = hasPanel && !isWide && state.panel.isVisible && !state.isEditMode;
  return (
    <>
      <ChildDetailHeader model={model} />
      {hasPanel && <SubHeader model={model} />}
      <ChildDetailContent
        leftContent={hasPanel && (isPanelAlone || isWide) && <LeftPanel model={model} />}
        detailContent={!isPanelAlone && <DetailBody model={model} body={body} />}
        isBusy={state.isSaving}
      />
      {state.notice && <AssignmentNotice notice={state.notice} onConfirm={() => void model.answerNotice()} />}
    </>
  );
}
