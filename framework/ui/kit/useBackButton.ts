import { createContext, type RefObject, useContext, useEffect, useEffectEvent } from 'react';
import { topLayer } from './popups/topLayer';

type Layer = RefObject<HTMLElement | null>;
/** The dialog around a screen, if it stands in one. */
export const LayerContext = createContext<Layer | undefined>(undefined);

interface Answer {
  layer: Layer | undefined;
  isDialog: boolean;
  answer: () => void;
}
const answers: Answer[] = [];
let isListening = false;

function onBackButton(): void {
  const top = topLayer();
  const onTop = answers.filter(({ layer }) => (layer?.current ?? document.body) === top);
  // What a dialog holds knows better than the dialog.
  (onTop.findLast(({ isDialog }) => !isDialog) ?? onTop.at(-1))?.answer();
}

/** The topmost of all screens and dialogs that are shown answers the device's back button. */
export function useBackButton(onBack: () => void, dialog?: Layer): void {
  const around = useContext(LayerContext);
  const answer = useEffectEvent(onBack);
  useEffect(() => {
    if (!isListening) document.addEventListener('backbutton', onBackButton);
    isListening = true;
    const own = { layer: dialog ?? around, isDialog: Boolean(dialog), answer: () => answer() };
    answers.push(own);
    return () => {
      answers.splice(answers.indexOf(own), 1);
    };
  }, [around, dialog]);
}
