import { AfterViewInit, Directive, ElementRef, OnDestroy, inject } from '@angular/core';

/** A dialog takes the focus when it opens, and gives it back to where it was. */
@Directive({ selector: '[takeFocus]' })
export class TakeFocus implements AfterViewInit, OnDestroy {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly before = document.activeElement;

  ngAfterViewInit(): void {
    this.element.focus({ preventScroll: true });
  }

  ngOnDestroy(): void {
    if (this.before instanceof HTMLElement)
      setTimeout(() => (this.before as HTMLElement).focus({ preventScroll: true }));
  }
}
