import { AfterViewInit, Directive, ElementRef, Input, NgZone, inject } from '@angular/core';

/**
 * In a dialog with several pages, who comes back to a list finds the place that he has left:
 * `<ion-content [scrollPlace]="place">`, with a record that outlives the list.
 */
@Directive({ selector: 'ion-content[scrollPlace]' })
export class ScrollPlace implements AfterViewInit {
  @Input({ required: true }) scrollPlace!: { top: number };
  private readonly content = inject<ElementRef<HTMLIonContentElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);

  ngAfterViewInit(): void {
    void this.follow();
  }

  private async follow(): Promise<void> {
    const scroller = await this.content.getScrollElement();
    scroller.scrollTo(0, this.scrollPlace.top);
    this.zone.runOutsideAngular(() =>
      scroller.addEventListener('scroll', () => (this.scrollPlace.top = scroller.scrollTop), { passive: true }),
    );
  }
}
