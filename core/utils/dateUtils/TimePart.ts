import * as _ from 'core/utils/_';

/** The hours or the minutes of a time that is being typed. */
export class TimePart {
  constructor(
    public text: string,
    /** 23 or 59. */
    private readonly highest: number,
  ) {
    this.pad();
  }

  get isValid(): boolean {
    return /^\d+(\.\d+)?$/.test(this.text) && Math.trunc(Number(this.text)) <= this.highest;
  }

  /** "7" becomes "07". What is no time stays as it was typed. */
  pad(): void {
    if (this.isValid) this.text = _.padTime(Number.parseInt(this.text, 10));
  }

  /** One up or down, round the clock. */
  step(by: 1 | -1): void {
    const wasValid = this.isValid;
    const value = Number.parseInt(this.text, 10);
    if (Number.isNaN(value)) return;
    const [end, start] = by === 1 ? [this.highest, 0] : [0, this.highest];
    this.text = String(value === end ? start : value + by);
    if (wasValid) this.pad();
  }
}
