import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PopoverController } from '@ionic/angular';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { PopoverService } from 'core/utils/popover/PopoverService';

@Component({ template: '' })
class Menu {
  name = '';
}

describe('The menu at the place that was touched', () => {
  const seen = new Set<string>();
  let popovers: PopoverService;
  /** The phone takes a moment to build a menu. */
  let built: (() => void)[];

  beforeEach(() => {
    seen.clear();
    built = [];
    const create = async ({ componentProps: { name } }: { componentProps: Menu }) => {
      await new Promise<void>((resolve) => built.push(resolve));
      if (name === 'broken') throw new Error(name);
      const hide = () => Promise.resolve(seen.delete(name));
      return { present: () => seen.add(name), dismiss: hide, remove: hide, onDidDismiss: () => new Promise(() => {}) };
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: PopoverController, useValue: { create } },
        { provide: Log, useValue: { warn: vi.fn() } },
      ],
    });
    popovers = TestBed.inject(PopoverService);
    document.body.innerHTML = '<button></button>';
  });

  const open = (name: string, target = 'button') => popovers.open(target, { component: Menu, fields: { name } });

  async function build(): Promise<void> {
    for (const finish of built.splice(0)) finish();
    await new Promise((resolve) => setTimeout(resolve));
  }

  it('is one at a time, whatever went wrong with the one before', async () => {
    open('first');
    open('second tap');
    await build();
    expect([...seen]).toEqual(['first']);
    open('broken');
    await build();
    expect([...seen]).toEqual([]);
    expect(() => open('nowhere', '')).toThrow('selector is not defined');
    open('nowhere', '.missing');
    open('last');
    await build();
    expect([...seen]).toEqual(['last']);
  });

  it('does not follow the user to another screen, also when it is still being built', async () => {
    const { start } = TestBed.inject(Screens);
    const leave = () => start.next(undefined as never);
    open('shown');
    await build();
    leave();
    open('late');
    leave();
    await build();
    expect([...seen]).toEqual([]);
  });
});
