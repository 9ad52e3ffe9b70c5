import { TestBed } from '@angular/core/testing';
import { useInjector } from 'core/utils/service';

// Classes that look services up when they need them find those of the test that runs.
useInjector({ get: TestBed.inject.bind(TestBed) });

// Nothing has a size in the page of the unit tests.
globalThis.ResizeObserver ??= class {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
};

const wait = globalThis.setTimeout;
// Stored tasks that were rebuilt arm their windows a moment later: the page has to be there by then.
afterAll(() => new Promise<void>((resolve) => void wait(resolve, 500)));
