import { Injectable } from '@angular/core';
import { isPlainObject, sortKeys } from 'es-toolkit';
import { pick } from 'es-toolkit/compat';

const FNV_OFFSET = 0xcbf29ce484222325n;
const FNV_PRIME = 0x100000001b3n;

/** Short texts by which a screen finds out whether the user has changed anything. */
@Injectable({ providedIn: 'root' })
export class Hash {
  /** Equal for equal content. With keys such as "type.id" only these count. */
  get(value: unknown, keys?: string[]): string {
    const text = JSON.stringify(keys ? pick(value, keys) : value, sorted) ?? '';
    let hash = FNV_OFFSET;
    for (let i = 0; i < text.length; i++) {
      hash = BigInt.asUintN(64, (hash ^ BigInt(text.charCodeAt(i))) * FNV_PRIME);
    }
    return hash.toString(16).padStart(16, '0');
  }
}

function sorted(_key: string, value: unknown): unknown {
  return isPlainObject(value) ? sortKeys(value) : value;
}
