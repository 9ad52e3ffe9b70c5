/*
 * Checks that doubled slashes of a route shrink to one while those inside a value stay, and that a
 * placeholder without a value is kept.
 */
import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

describe('The URL builder', () => {
  // `$&` must come out literally, not as a replacement pattern.
  it.each([
    ['/zone//{zoneId}', { zoneId: 7 }, 'https://host/api/zone/7'],
    ['zone/{zoneId}', undefined, 'https://host/api/zone/{zoneId}'],
    ['zone/{zoneId}/{other}', { zoneId: null }, 'https://host/api/zone/{zoneId}/{other}'],
    ['file/{path}', { path: 'a//b/$&{path}' }, 'https://host/api/file/a//b/$&{path}'],
  ])('makes %s with %j', (route, parameters, url) => {
    TestBed.inject(Config).stage.api = 'https://host/api/';
    expect(TestBed.inject(UrlBuilder).get(route, parameters)).toBe(url);
  });
});
