import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import './index.css';
import '../components';

test.each(['btn', 'btn-icon', 'field', 'toolbar', 'card'])(
  'the attribute "hidden" hides a .%s until the page shows it',
  (name) => {
    const element = $(`<div class="${name}" hidden>`).appendTo('body');
    onTestFinished(() => void element.remove());
    expect(element.css('display')).toBe('none');
    expect(element.show().css('display')).not.toBe('none');
  },
);
