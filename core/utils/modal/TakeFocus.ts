import { AfterViewInit, Directive, ElementRef, OnDestroy, inject } from '@angular/core';

/** A dialog takes the focus when it opens, and gives it back to where it was. */
@Directive({ selector: '[takeFocus]' })
export class TakeFocus implements AfterViewInit, OnDestroy {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly before = document.activeElement;

  /** On the next turn: half built, the dialog would be laid out twice. A field of its own may have the focus by then. */
  ngAfterViewInit(): void {
    setTimeout(() => {
      if (!this.element.contains(document.activeElement)) this.element.focus({ preventScroll: true });
    });
  }

  ngOnDestroy(): void {
    if (this.before instanceof HTMLElement)
      setTimeout(() => (this.before as HTMLElement).focus({ preventScroll: true }));
  }
}
