import $ from 'jquery';
import { control } from '../../core/Control';
import { DOM } from '../../core/elements';
import '../../overlays/tooltip/Tooltip';
import { asText } from '../../core/escape';
import { plainNumeral } from '../../locale/parseNumber';
import { Chart } from '../Chart';
import { colorOfWord } from '../services/colors';
import { numberOf, shareOf } from '../services/numbers';
import { CHART_DEFAULTS, type ChartSettings } from '../settings';
import './CompletionChart.css';

export interface CompletionPart {
  /** A number, or a text that is shown as it is, such as "40%". */
  value?: number | string;
  /** Words beside the value. */
  text?: string;
  /** A colour word, or a colour that begins with "#". */
  color?: string;
  /** The markup of the part's tooltip. */
  tipText?: string;
}
interface CompletionRecord {
  name?: string | CompletionPart;
  completed?: CompletionPart;
  remaining?: CompletionPart;
  targetline?: CompletionPart;
  /** The figure beside the name. */
  info?: CompletionPart;
  /** What the whole bar stands for; without it, 100. */
  total?: CompletionPart;
}
/** The chart draws the dataset's first record, or the first of that record's `data`. */
export type CompletionChartSettings = ChartSettings<CompletionRecord & { data?: CompletionRecord[] }>;
const COMPLETION_CHART_DEFAULTS: CompletionChartSettings = {
  ...CHART_DEFAULTS,
  type: 'completion',
  emptyMessage: { ...CHART_DEFAULTS.emptyMessage, height: 'small' },
};

const OVERLAP_DELAY_MS = 500;
const LABEL_GAP = 20;

/** A part's figure. In a text, a unit may stand behind it. */
function figureOf(part: CompletionPart | undefined): number | undefined {
  const text = String(part?.value);
  return numberOf(part?.value) ?? numberOf(Number.parseFloat(plainNumeral(text) ?? text));
}

/** A part's value in percent of the total. A text that ends in "%" is that already. */
function percentOf(part: CompletionPart | undefined, { total }: CompletionRecord): number {
  const figure = figureOf(part) ?? 0;
  return String(part?.value).endsWith('%') ? figure : shareOf(figure, figureOf(total) ?? 100) * 100;
}
/** A part's share in words. A value that is a text stands for itself. */
const shareText = (part: CompletionPart, record: CompletionRecord): string =>
  typeof part.value === 'string' ? part.value : `${Math.round(percentOf(part, record))}%`;
const within = (percent: number, most = 100): number => Math.min(most, Math.max(0, percent));
const colorOf = (part: CompletionPart | undefined): string => colorOfWord(part?.color)?.value ?? '';

/** A bar of what is done and what remains, with or without the line of a target. */
@control('completionchart', COMPLETION_CHART_DEFAULTS, { plugin: false })
export class CompletionChart extends Chart<CompletionChartSettings> {
  protected override draw(): void {
    const { dataset, type } = this.settings;
    const record: CompletionRecord = dataset[0]?.data?.[0] ?? dataset[0] ?? {};
    const { name, completed, remaining, targetline, info, total } = record;
    const side = this.isRTL ? 'right' : 'left';
    const hasLabels = type !== 'completion';
    const figure = info ?? (hasLabels ? total : completed && { value: shareText(completed, record) });
    const heading = $('<div class="completion-heading">').append(
      $('<span class="name">').text((typeof name === 'object' ? name.text : name) ?? ''),
      this.label('info', figure).css('color', colorOf(info)),
    );
    const track = $('<div class="total bar">');
    this.own($('<div class="completion-chart">').addClass(`is-${type}`).append(heading, track)).appendTo(
      this.element,
    );

    let offset = 0;
    for (const [className, part] of Object.entries({ completed, remaining })) {
      if (!part) continue;
      const width = within(percentOf(part, record), 100 - offset);
      const share = shareText(part, record);
      const bar = $(`<div class="${className} bar" role="img">`)
        .attr('aria-label', [this.wordsOf(part), share].join(', '))
        .css({ width: `${width}%`, [side]: `${offset}%`, 'background-color': colorOf(part) })
        .toggleClass('is-late', offset > 50)
        .append(this.label('value', part).toggleClass('hidden', !hasLabels))
        .appendTo(track);
      this.childControl(bar, 'tooltip', {
        content: part.tipText ? DOM.xssClean(part.tipText, '*') : asText(share),
      });
      offset += width;
    }
    if (targetline) {
      const percent = within(percentOf(targetline, record));
      $('<div class="targetline">')
        .css({ [side]: `${percent}%`, 'background-color': colorOf(targetline) })
        .toggleClass('is-late', percent > 50)
        .append(this.label('value', targetline))
        .appendTo(track);
    }
    if (hasLabels && remaining) this.after(OVERLAP_DELAY_MS, () => this.checkOverlap());
  }

  private wordsOf({ value, text }: CompletionPart): string {
    return [typeof value === 'number' ? this.format(value) : value, text].filter(Boolean).join(' ');
  }
  private label(className: string, part: CompletionPart | undefined): JQuery {
    return $('<span>')
      .addClass(className)
      .append($('<bdi>').text(part ? this.wordsOf(part) : ''));
  }
  /** Moves the label of what remains onto a line of its own where it would touch the other. */
  private checkOverlap(): void {
    const [completed, remaining] = ['.completed', '.remaining'].map((part) =>
      this.element.find(`${part} .value`)[0]?.getBoundingClientRect(),
    );
    if (!completed || !remaining) return;
    const [first, second] = this.isRTL ? [remaining, completed] : [completed, remaining];
    this.element.find('.remaining, .total').toggleClass('overlap', first.right > second.left - LABEL_GAP);
  }

  /** Its bars are sized in percent and follow the host by themselves; only the labels may now meet or part. */
  override handleResize(): void {
    if (this.settings.type !== 'completion') this.checkOverlap();
  }
}

declare global {
  interface VoskControls {
    completionchart: CompletionChart;
  }
}
