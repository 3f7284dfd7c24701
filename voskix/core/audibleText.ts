import $ from 'jquery';

/** Makes a text that screen readers say and nobody sees, such as the name of an icon button. */
export const audibleText = (text: string): JQuery => $('<span class="audible">').text(text);
