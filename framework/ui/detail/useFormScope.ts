/*
 * Joins the props of a screen and the state of a `DetailForm` into the one `FormScope` that the
 * fields read. Functions of the screen go through a ref, so a screen that writes them anew at each
 * render does not renew the scope. The other props are compared by identity: a fresh object for
 * `permissions`, say, gives a new scope and draws all the fields again.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { DetailForm } from './DetailForm';
import type { DetailProps } from './detailProps';
import { keyOrNull } from './form/readRecord';
import type { FormScope } from './formTypes';

/**
 * Shared, because a `{}` written in place would be another object at each render and would renew
 * the scope.
 */
const NO_STATUSES = {};

/** Operations that stay the same and call those that the screen has given last. */
function useCallbacks(props: DetailProps) {
  const latest = useRef(props);
  // Without a dependency list this runs after each commit. Until then, and in the layout effects
  // of children, which run earlier, the operations still call the previous props.
  useLayoutEffect(() => {
    latest.current = props;
  });
  const [callbacks] = useState(
    () =>
      ({
        onListItemClick: (...given) => latest.current.onListItemClick?.(...given),
        onChildListItemClick: (...given) => latest.current.onChildListItemClick?.(...given),
        onAddItemClick: (layout) => latest.current.onAddItemClick?.(layout),
        displayErrorMsg: (text) => latest.current.displayErrorMsg?.(text),
        handleFieldFormatError: (...given) => latest.current.handleFieldFormatError?.(...given),
        validateCodeEventDescription: (...given) => latest.current.validateCodeEventDescription?.(...given),
      }) satisfies Partial<FormScope>,
  );
  return callbacks;
}

/** What a form gives to its fields. It stays the same object while all its members do, or every field would be drawn. */
export function useFormScope(form: DetailForm, props: DetailProps): FormScope {
  const callbacks = useCallbacks(props);
  // The wrappers exist even if the screen gives no callback, so the two that are named again stay
  // undefined without their prop. Members without a value are listed too: the dependency array is
  // made of them and its length must not change between renders.
  const scope: FormScope = {
    ...callbacks,
    onAddItemClick: props.onAddItemClick && callbacks.onAddItemClick,
    validateCodeEventDescription:
      props.validateCodeEventDescription && callbacks.validateCodeEventDescription,
    mainTableId: props.mainTableId ?? '',
    primaryKey: keyOrNull(props.primaryKey),
    rowLink: props.rowLink ?? null,
    isFromGeneric: props.isFromGeneric ?? false,
    isFromTransaction: props.isFromTransaction ?? false,
    statusList: props.statusList ?? NO_STATUSES,
    reloadKey: props.reloadKey,
    leftPanelLayout: props.leftPanelLayout,
    leftPanelContent: props.leftPanelContent,
    filterGroupId: props.filterGroupId,
    orrexRequestTableId: props.orrexRequestTableId,
    permissions: props.permissions,
    overrideDisabled: props.overrideDisabled,
    minDateValueAllowed: props.minDateValueAllowed,
    overrideValues: props.overrideValues,
    isESDisplayImage: props.isESDisplayImage,
    wayWithoutList: props.wayWithoutList,
    overRideUserDefinedObj: props.overRideUserDefinedObj,
    codeEventValidationShouldUpdate: props.codeEventValidationShouldUpdate,
    isNewEntity: form.isNewEntity,
    isEditMode: form.isEditMode,
    controlLocation: form.controlLocation,
    changeValue: form.changeValue,
    changeColumns: form.changeColumns,
    noteGiven: form.noteGiven,
    pickRow: form.pickRow,
    reportFault: form.faults.report,
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: its members are what the scope depends on
  return useMemo(() => scope, Object.values(scope));
}
