import { Injectable, inject } from '@angular/core';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import type { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface SwapParams {
  zoneId?: number;
  checkpoints?: Tag[] | null;
}

/** Asks for the tags of the site. */
@Injectable({ providedIn: 'root' })
export class AdminSwapCheckPointsPreloader extends ControllerPreloader<SwapParams> {
  private readonly checkpoints = inject(CheckPointDAO);

  protected override async forward(canceller: Promise<void>, params: SwapParams): Promise<void> {
    params.checkpoints = undefined;
    params.checkpoints = await this.checkpoints.listByZoneId(params.zoneId, canceller);
  }
}
