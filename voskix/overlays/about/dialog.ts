// The markup of the about box.
import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { audibleText } from '../../core/audibleText';
import { Environment } from '../../core/Environment';
import { DOM } from '../../core/elements';
import { escapeHTML } from '../../core/escape';
import { createIcon, createIconElement } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import type { About, AboutSettings } from './About';

export interface DeviceSpecs {
  browser: string;
  os: string;
  cookiesEnabled: boolean;
  locale: string;
}

/**
 * Returns markup, so both the text and the address are escaped here. An empty address gives the
 * text without a link.
 */
export function copyrightOf({ copyrightYear, website }: AboutSettings): string {
  // The year may be any string from an attribute. Passing a function keeps a "$&" in it from being
  // read as a replacement pattern, and escaping comes after the insertion so that it covers the
  // year too.
  const text = escapeHTML(Locale.translate('AboutText').replace('{0}', () => String(copyrightYear)));
  const address = escapeHTML(safeUrl(website));
  return address ? `${text} <a href="${address}" target="_blank" rel="noopener">${address}</a>` : text;
}

function deviceTable(specs: DeviceSpecs): JQuery {
  const { os, currentOSVersion, isMobile, currentBrowser, browserVersion, browserVersionName } =
    Environment.devicespecs;
  // Keeps what the full name says beyond browser and version: "Mobile Chrome 120" with "Chrome"
  // and "120" leaves "Mobile", and the line below reads "Mobile Chrome (120)".
  const browser = browserVersionName.replace(currentBrowser, '').replace(browserVersion, '').trim();
  const lines: readonly (readonly [className: string, key: string, value: unknown])[] = [
    ['ds', 'OperatingSystem', ` ${os.replace(currentOSVersion, '').trim()} ${currentOSVersion}`],
    ['platform', 'Platform', specs.os],
    ['ds', 'Mobile', isMobile],
    ['locale', 'Locale', Locale.currentLocale.name],
    ['locale', 'Language', Locale.currentLanguage.name],
    ['browser', 'Browser', `${browser} ${currentBrowser} (${browserVersion})`.trim()],
    ['locale', 'BrowserLanguage', specs.locale],
    ['cookiesEnabled', 'CookiesEnabled', specs.cookiesEnabled],
    ['version', 'Version', document.documentElement.getAttribute('data-voskix-version')],
  ];
  // French puts a space before the colon.
  const colon = ['fr-FR', 'fr-CA'].includes(Locale.currentLocale.name) ? ' :' : ':';
  // A null makes jQuery write no dir attribute for left-to-right locales.
  const table = $('<p class="device-specs">').attr('dir', Locale.isRTL() ? 'rtl' : null);
  for (const [className, key, value] of lines)
    table.append(
      $('<span>')
        .addClass(className)
        .text(`${Locale.translate(key)}${colon} ${value}`),
      '<br>',
    );
  return table;
}

/**
 * Builds the dialog detached from the page. It reads about.defaultCopyright, so About.setup() has
 * to run first; About.build() then adds the id that ties host and dialog together.
 */
export function dialogOf(about: About): JQuery {
  const { appName, productName, version, content, useDefaultCopyright, deviceSpecs } = about.settings;
  const close = $('<button name="close" type="button" class="btn-icon btn-close hide-focus">').append(
    createIcon({ icon: 'close', classes: 'icon-close' }),
    audibleText(Locale.translate('Close')),
  );
  const header = $('<div class="modal-header">').append(
    $('<div class="close-container">').append(close),
    createIconElement({ icon: 'logo', classes: 'about-logo' }).each((_index, logo) =>
      logo.setAttribute('viewBox', '0 0 44 44'),
    ),
    $('<h1 class="title">').text(appName),
  );

  const body = $('<div class="modal-body" tabindex="0">');
  // Filtering first avoids a stray blank when one part is missing: a version alone gives "3.2.0",
  // both give "Mobile client 3.2.0".
  if (productName || version) body.append($('<p>').text([productName, version].filter(Boolean).join(' ')));
  if (content) DOM.html($('<div class="additional-content">').appendTo(body), content, '*');
  if (useDefaultCopyright || !content) body.append($('<p>').html(about.defaultCopyright));
  if (deviceSpecs) body.append(deviceTable(about.getDeviceSpecs()));
  return $('<div class="modal about">').append($('<div class="modal-content">').append(header, body));
}
