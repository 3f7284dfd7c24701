import { text } from 'tavrin-common/ui/kit/text';
import { quantityText } from './materialTexts';

/** How much of an item its warehouse has, under its heading; empty where nothing is known of that. */
export function StockCell({ quantity }: { quantity: unknown }) {
  const shown = quantityText(quantity);
  return <td data-title={shown ? text('Label_Stock', 'Stock') : undefined}>{shown}</td>;
}
