import { Component, ElementRef, NgZone, inject } from '@angular/core';
import * as _ from 'core/utils/_';

const MOST = 5;
const CLOSER = 2.5;

interface Point {
  x: number;
  y: number;
}

/** Fits the picture inside it. Two fingers or a double tap bring it closer, one finger moves it. */
@Component({
  selector: 'zoom-area',
  template: '<div><ng-content /></div>',
  styleUrl: './ZoomArea.scss',
  host: { tabindex: '0' },
})
export class ZoomArea {
  private readonly area = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private zoom = 1;
  private pinch?: { distance: number; zoom: number };

  constructor() {
    // Nothing else on the screen changes with the fingers.
    inject(NgZone).runOutsideAngular(() => {
      this.area.addEventListener('touchstart', ({ touches }) => {
        this.pinch = touches.length === 2 ? { distance: distanceOf(touches), zoom: this.zoom } : undefined;
      });
      this.area.addEventListener('touchmove', (event) => this.onMove(event), { passive: false });
      // Moving a picture to the left is no request to read a tag.
      this.area.addEventListener('touchend', (event) => event.stopPropagation());
      this.area.addEventListener('dblclick', (event) => this.zoomTo(this.zoom > 1 ? 1 : CLOSER, this.place(event)));
    });
  }

  private onMove(event: TouchEvent): void {
    const { touches } = event;
    if (!this.pinch || touches.length !== 2) return;
    event.preventDefault();
    const middle = {
      clientX: (touches[0].clientX + touches[1].clientX) / 2,
      clientY: (touches[0].clientY + touches[1].clientY) / 2,
    };
    this.zoomTo((this.pinch.zoom * distanceOf(touches)) / this.pinch.distance, this.place(middle));
  }

  /** What lies under the fingers stays there. */
  private zoomTo(zoom: number, { x, y }: Point): void {
    const { area } = this;
    const next = _.clamp(zoom, 1, MOST);
    const growth = next / this.zoom;
    const left = (area.scrollLeft + x) * growth - x;
    const top = (area.scrollTop + y) * growth - y;
    this.zoom = next;
    area.style.setProperty('--zoom', String(next));
    area.scrollTo({ left, top, behavior: 'instant' });
  }

  private place({ clientX, clientY }: Pick<Touch, 'clientX' | 'clientY'>): Point {
    const { left, top } = this.area.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }
}

function distanceOf([first, second]: TouchList): number {
  return Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY);
}
