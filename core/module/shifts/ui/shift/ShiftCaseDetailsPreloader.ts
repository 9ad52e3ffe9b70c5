import { Injectable, inject } from '@angular/core';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface ShiftParams {
  shiftId?: number;
}

/** Brings the tours and jobs of a shift that is not the next one. */
@Injectable({ providedIn: 'root' })
export class ShiftCaseDetailsPreloader extends ControllerPreloader<ShiftParams> {
  private readonly shifts = inject(ShiftDAO);

  protected override async forward(canceller: Promise<void>, { shiftId }: ShiftParams): Promise<void> {
    const shiftCase = this.shifts.find(shiftId);
    if (shiftCase && !shiftCase.shift?.jobs) await this.shifts.fetchTasks([shiftCase], canceller);
  }
}
