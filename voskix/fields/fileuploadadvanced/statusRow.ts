// The rows under the drop area: one for each upload, and one for each refusal.
import $ from 'jquery';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { Button } from '../../overlays/button/Button';
import '../../page/findComponents';
import { audibleText } from '../../core/audibleText';
import { Progress } from '../progress/Progress';
import type { FileUploadAdvanced } from './FileUploadAdvanced';

/** One upload, as its sender drives it. Once it has ended or was cancelled, further calls do nothing. */
export interface UploadStatus {
  readonly file: File;
  readonly container: JQuery;
  readonly index: number;
  setProgress(percent: number): void;
  /** Lets the cancel button abort this request. */
  setAbort(request?: { abort?(): unknown } | null): void;
  /** The handle's `remove` runs when the finished file is removed again. */
  setCompleted(handle?: { remove?(): unknown } | null): void;
  setFailed(message: string): void;
}

function actionButton(label: string): JQuery {
  const button = $('<button type="button" class="btn-icon action">');
  return new Button(button.append(createIcon('close'), audibleText(label))).element;
}

function addRow(upload: FileUploadAdvanced, file?: File): JQuery {
  const row = $(
    '<div class="container"><div class="file-row"><span class="status-icon"></span>' +
      '<span class="description"></span><div class="l-pull-right"></div></div></div>',
  );
  row.find('.description').text(file?.name ?? '');
  if (file) row.find('.l-pull-right').append($('<span class="size">').text(upload.formatFileSize(file.size)));
  return row.insertAfter(upload.dropArea);
}

/** Takes a row or a part of it away. The focus in it goes back to the drop area. */
export function removePart(upload: FileUploadAdvanced, part: JQuery): void {
  if (part.get().some((each) => each.contains(document.activeElement)))
    upload.dropArea.find('input')[0]?.focus();
  part.destroy().remove();
}

export function createStatus(this: FileUploadAdvanced, file: File): UploadStatus {
  const container = addRow(this, file);
  const cancel = actionButton(this.texts.textBtnCancel).appendTo(container.find('.status-icon'));
  const figures = $('<span class="separator"> | </span><span class="percent">0%</span>');
  const bar = $('<span class="progress-bar" data-value="0">').attr('aria-label', file.name);
  container.find('.l-pull-right').append(figures);
  container.append($('<div class="progress-row">').append($('<span class="progress">').append(bar)));
  new Progress(bar, { animationLength: 10 });

  const index = this.counter++;
  let isRunning = true;
  /** Ends the upload; false when it had ended before. */
  const end = (): boolean => {
    const wasRunning = isRunning;
    isRunning = false;
    this.totalFileList = this.totalFileList.filter((status) => status.index !== index);
    return wasRunning && container.closest(this.element).length > 0;
  };

  return {
    ...{ file, container, index },
    setProgress: (progress) => {
      if (!isRunning) return;
      this.ask('fileprogress', { file, progress });
      figures.first().text(progress > 100 ? '' : ' | ');
      figures.last().text(progress > 100 ? '' : `${progress}%`);
      bar.attr('data-value', progress).triggerHandler('updated');
    },
    setAbort: (request) => {
      cancel.off('click.fileuploadadvanced').on('click.fileuploadadvanced', () => {
        if (!end()) return;
        this.ask('fileaborted', file);
        request?.abort?.();
        removePart(this, container);
      });
    },
    setCompleted: (handle) => {
      if (!end()) return;
      const remove = actionButton(this.texts.textBtnRemove).appendTo(container.find('.l-pull-right'));
      remove.one('click.fileuploadadvanced', () => {
        this.ask('beforefileremove', file);
        this.totalCompleted--;
        removePart(this, container);
        handle?.remove?.();
        this.ask('fileremoved', file);
      });
      removePart(this, cancel.add(container.find('.progress-row')).add(figures));
      container.addClass('completed').find('.status-icon').append(createIcon('check'));
      this.totalCompleted++;
      this.ask('filecompleteuploading', file);
    },
    setFailed: (error) => {
      if (!end()) return;
      this.ask('filefailed', { error, file });
      removePart(this, container);
      this.showError(error, file);
    },
  };
}

/** Adds an error row. The control's own messages are markup; any other is text, since it may come from a server. */
export function showError(this: FileUploadAdvanced, error: string, file?: File): void {
  const { errorMaxFiles, errorMaxFilesInProcess, textBtnCloseError } = this.texts;
  const isAboutCount = error === errorMaxFiles || error === errorMaxFilesInProcess;
  const row = addRow(this, isAboutCount ? undefined : file)
    .addClass('error')
    .attr('role', 'alert');
  row.find('.status-icon').append(createIcon('error'));
  const message = isAboutCount
    ? $('<span class="msg">').appendTo(row.find('.description'))
    : $('<div class="msg">').appendTo(row);
  if (Object.values(this.texts).includes(error)) DOM.html(message, error, '*');
  else message.text(error);
  actionButton(textBtnCloseError)
    .appendTo(row.find('.l-pull-right'))
    .on('click.fileuploadadvanced', () => {
      this.ask('beforeerrormessageremove', { error, file });
      removePart(this, row);
    });
}
