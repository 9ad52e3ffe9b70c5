import { Injectable } from '@angular/core';

/** In degrees. */
export interface Point {
  latitude?: number;
  longitude?: number;
}

const EARTH_RADIUS_METRES = 6_371_000;

/** Distances and areas on the ground, in metres and square metres. */
@Injectable({ providedIn: 'root' })
export class LocationTools {
  distanceInMeter(position: Point, geoFence: Point): number {
    const [latitudeA, latitudeB] = [radians(position.latitude), radians(geoFence.latitude)];
    const north = latitudeB - latitudeA;
    const east = radians(geoFence.longitude) - radians(position.longitude);
    const a = Math.sin(north / 2) ** 2 + Math.sin(east / 2) ** 2 * Math.cos(latitudeA) * Math.cos(latitudeB);
    return 2 * EARTH_RADIUS_METRES * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a));
  }

  /** Of a circle. */
  area(radius: number): number {
    return radius ** 2 * Math.PI;
  }

  /** What two circles share whose centres lie this far apart. */
  intersection(radiusA: number, radiusB: number, distance: number): number {
    if (distance > radiusA + radiusB) return 0;
    const [smaller, larger] = [Math.min(radiusA, radiusB), Math.max(radiusA, radiusB)];
    if (distance <= larger - smaller) return this.area(smaller);
    return segment(radiusA, radiusB, distance) + segment(radiusB, radiusA, distance);
  }
}

/** The part of a circle beyond the line on which it meets the other one. */
function segment(radius: number, otherRadius: number, distance: number): number {
  const cosine = (radius ** 2 + distance ** 2 - otherRadius ** 2) / (2 * radius * distance);
  const angle = 2 * Math.acos(Math.min(1, Math.max(-1, cosine)));
  return (radius ** 2 * (angle - Math.sin(angle))) / 2;
}

function radians(degrees = 0): number {
  return (degrees * Math.PI) / 180;
}
