// Marks what overflows: the accordion as a whole, or with pinned sections each of those.
import $ from 'jquery';
import type { ModuleNav } from './ModuleNav';

/** Marks an element that overflows, or as the flag says, and tells whether it has the mark. */
export function toggleScrollbar(element: unknown, force?: boolean): boolean {
  if (!(element instanceof HTMLElement)) return false;
  return element.classList.toggle('has-scrollbar', force ?? element.scrollHeight > element.clientHeight);
}

export function setMainAccordionScrollable(this: ModuleNav, force?: boolean): void {
  toggleScrollbar(this.accordionEl, force);
}

export function setAccordionSectionsScrollable(this: ModuleNav, force?: boolean): void {
  const sections = $(this.accordionEl ?? []).find('.accordion-section');
  const marked = sections.get().filter((section) => toggleScrollbar(section, force));
  sections
    .filter('.module-nav-header, .module-nav-search-container')
    .toggleClass('next-scrollbar', force === true);
  this.containerEl?.classList.toggle('has-section-scrollbars', marked.length > 0);
}

export function setScrollable(this: ModuleNav): void {
  if (this.settings.pinSections) {
    this.setMainAccordionScrollable(false);
    this.setAccordionSectionsScrollable();
  } else {
    this.setAccordionSectionsScrollable(false);
    this.setMainAccordionScrollable();
  }
}
