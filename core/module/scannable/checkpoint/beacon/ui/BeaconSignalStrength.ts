import { Component, Input } from '@angular/core';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { isDefined } from 'core/utils/helpers/lists';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** How near a beacon is, in three boxes that are filled by halves. Green means that it counts as scanned. */
@Component({
  selector: 'beacon-signal-strength',
  imports: [TranslatePipe],
  templateUrl: './BeaconSignalStrength.html',
  styleUrl: './BeaconSignalStrength.scss',
})
export class BeaconSignalStrength {
  @Input() beacon?: Beacon;
  readonly boxes = [0, 1, 2];

  get hasThreshold(): boolean {
    return isDefined(this.beacon?.rssiThreshold);
  }

  get tone(): string {
    const strength = this.beacon?.relativeStrength ?? 0;
    return strength < 2 ? 'assertive' : strength < 4 ? 'energized' : 'balanced';
  }

  /** In percent. */
  filled(box: number): number {
    const halves = (this.beacon?.relativeStrength ?? 0) + 1 - 2 * box;
    return Math.min(Math.max(halves, 0), 2) * 50;
  }
}
