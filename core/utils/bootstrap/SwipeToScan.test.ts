import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SwipeToScan } from 'core/utils/bootstrap/SwipeToScan';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { Platform } from 'core/utils/platform/Platform';
import { ToastService } from 'core/utils/toast/ToastService';
import { VibrationService } from 'core/utils/phone/VibrationService';

@Component({ imports: [SwipeToScan], template: '<div swipeToScan></div>' })
class Layout {}

interface Phone {
  isIOS?: boolean;
  screen?: string;
  isEnabled?: () => Promise<boolean>;
}

const ACTIVATED = 'NFC_ACTIVATED_BY_LEFT_SWIPE';
const [LEFT, RIGHT, UP] = [
  [-120, 20],
  [120, 20],
  [-90, 300],
];

describe('A swipe over the app', () => {
  it.each<[string, number[], Phone, string[]]>([
    ['to the left starts the tag reader', LEFT, {}, ['vibration', ACTIVATED, 'session']],
    ['to the right does nothing', RIGHT, {}, []],
    ['while scrolling does nothing', UP, {}, []],
    ['on Android does nothing', LEFT, { isIOS: false }, []],
    ['is refused at the visitor counter', LEFT, { screen: 'COUNTER' }, ['NFC_SCANNING_LOCKED']],
    ['is only felt with the reader off', LEFT, { isEnabled: () => Promise.reject('NFC_DISABLED') }, ['vibration']],
  ])('%s', async (_name, [x, y], { isIOS = true, screen = 'START', isEnabled }, expected) => {
    const done: string[] = [];
    const nfc = { isEnabled: isEnabled ?? (() => Promise.resolve(true)), startSession: () => done.push('session') };
    TestBed.configureTestingModule({
      providers: [
        { provide: Platform, useValue: { isIOS } },
        { provide: NFCService, useValue: nfc },
        { provide: StateService, useValue: { is: (name: string) => name === screen } },
        { provide: ToastService, useValue: { POSITION: {}, showShortToast: (key: string) => done.push(key) } },
        { provide: VibrationService, useValue: { short: () => done.push('vibration') } },
      ],
    });
    const layout = TestBed.createComponent(Layout).nativeElement as HTMLElement;
    const touch = (type: string, clientX: number, clientY: number) => {
      const touches = [{ clientX, clientY }];
      layout.firstElementChild?.dispatchEvent(Object.assign(new Event(type), { touches, changedTouches: touches }));
    };
    touch('touchstart', 200, 300);
    touch('touchend', 200 + x, 300 + y);
    await new Promise((resolve) => setTimeout(resolve));
    expect(done).toEqual(expected);
  });
});
