/*
 * Checks that a tab set and an application menu work together whichever is made first. Each case
 * builds the page, makes both controls in the given order, presses a key on the trigger and reads
 * the resulting state.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../locale/english';
import '../../navigation/applicationmenu/ApplicationMenu';
import '../../page/findComponents';
import './Tabs';

afterEach(() => void $('body').destroy().empty());

test.each([
  ['tabs', 'Enter'],
  ['tabs', ' '],
  ['menu', ' '],
])('with the %s made first, "%s" on the trigger opens the application menu', (first, key) => {
  $('body').html(`
    <div class="tab-container module-tabs"><ul class="tab-list"><li class="tab"><a href="#jobs">Jobs</a></li></ul></div>
    <nav id="application-menu" class="application-menu"><div class="accordion"></div></nav>
    <div class="tab-panel-container"><div id="jobs" class="tab-panel"></div></div>`);
  // This condition and the one after the tab set exclude each other, so the menu is made exactly
  // once.
  if (first === 'menu') $('nav').applicationmenu();
  $('.module-tabs').tabs({ appMenuTrigger: true, containerElement: '.tab-panel-container' });
  if (first === 'tabs') $('nav').applicationmenu();

  const link = $('.application-menu-trigger > a').trigger($.Event('keydown', { key }));
  expect($('nav').hasClass('is-open')).toBe(true);
  // Comparing the whole list of matches also proves that no other element claims the open menu.
  expect($('[aria-controls="application-menu"][aria-expanded="true"]').get()).toEqual(link.get());
});
