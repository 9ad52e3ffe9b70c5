import { Directive, ElementRef, EventEmitter, NgZone, OnDestroy, OnInit, Output, inject } from '@angular/core';
import Pad from 'signature_pad';

const WIDTH_PX = 350;
const HEIGHT_PX = 180;

/** Makes a canvas a surface to write on: `<canvas signature-pad (controls)="pad = $event" (strokeEnd)="…"></canvas>`. */
@Directive({
  selector: 'canvas[signature-pad]',
  host: { '[width]': `${WIDTH_PX}`, '[height]': `${HEIGHT_PX}`, '(touchend)': '$event.stopPropagation()' },
})
export class SignaturePad implements OnInit, OnDestroy {
  /** Gives the drawing once. */
  @Output() readonly controls = new EventEmitter<Pad>();
  @Output() readonly strokeEnd = new EventEmitter<void>();
  private readonly canvas = inject<ElementRef<HTMLCanvasElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);
  private pad?: Pad;

  ngOnInit(): void {
    const { canvas } = this;
    const pad = this.zone.runOutsideAngular(() => new Pad(canvas));
    // On a narrow screen the canvas is shown smaller than it is.
    pad.addEventListener('beginStroke', () => {
      const scale = WIDTH_PX / canvas.clientWidth;
      canvas.getContext('2d')!.setTransform(scale, 0, 0, scale, 0, 0);
    });
    pad.addEventListener('endStroke', () => this.zone.run(() => this.strokeEnd.emit()));
    this.pad = pad;
    this.controls.emit(pad);
  }

  ngOnDestroy(): void {
    this.pad?.off();
  }
}
