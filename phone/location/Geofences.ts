import { distanceInMetres, type Point } from 'phone/location/geography';

export interface Geofence extends Point {
  identifier: string;
  /** Metres. */
  radius: number;
}

/** Circles on the map, and which of them the phone is in. */
export class Geofences {
  private readonly fences = new Map<string, Geofence>();
  private readonly inside = new Set<string>();

  /** One that lies around the phone is entered with the next position, also when it was there before. */
  add(fences: Geofence[]): void {
    for (const fence of fences) {
      this.fences.set(fence.identifier, fence);
      this.inside.delete(fence.identifier);
    }
  }

  remove(identifier: string): void {
    this.fences.delete(identifier);
    this.inside.delete(identifier);
  }

  clear(): void {
    this.fences.clear();
    this.inside.clear();
  }

  /** The circles that the phone has entered by coming here. */
  enter(position: Point): string[] {
    const entered: string[] = [];
    for (const { identifier, radius, ...centre } of this.fences.values()) {
      if (distanceInMetres(centre, position) > radius) this.inside.delete(identifier);
      else if (!this.inside.has(identifier)) {
        this.inside.add(identifier);
        entered.push(identifier);
      }
    }
    return entered;
  }
}
