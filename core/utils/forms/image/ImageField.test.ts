/*
 * Runs the image field in a real form and drives it through its own methods. The host screen binds
 * a value and counts each change the field reports; the picture service is replaced by a mock
 * whose answer decides which photo counts as deleted. The tests then read the bound value, the
 * validity of the form and the rendered picture.
 */
import { Component, ViewChild } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormsModule, NgForm } from '@angular/forms';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { ImageField } from 'core/utils/forms/image/ImageField';

@Component({
  imports: [FormsModule, ImageField],
  template: `<form>
    <image-field
      name="photos"
      [allowMultiple]="several"
      required
      [(ngModel)]="value"
      (ngModelChange)="saves = saves + 1"
    />
  </form>`,
})
class Screen {
  @ViewChild(NgForm, { static: true }) form!: NgForm;
  @ViewChild(ImageField, { static: true }) field!: ImageField;
  several = true;
  value?: Image | Image[];
  /**
   * Counts what the field reports. A value that the screen sets itself does not raise it, as
   * `ngModelChange` stays silent then.
   */
  saves = 0;
}

describe('An image field', () => {
  const preview = vi.fn<PictureService['preview']>();
  let page: ComponentFixture<Screen>;
  let screen: Screen;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [{ provide: PictureService, useValue: { preview } }] });
    page = TestBed.createComponent(Screen);
    screen = page.componentInstance;
  });

  // `ngModel` hands its value to the field in a microtask, so the first pass only starts that, and
  // the second one renders the outcome.
  async function refresh(): Promise<void> {
    page.detectChanges();
    await page.whenStable();
    page.detectChanges();
  }

  const photo = (name: string) => new Image({ path: `file:///${name}.jpg` });
  const names = () => (screen.value as Image[]).map(({ path }) => path!.slice(8, -4)).join('');
  const text = () => (page.nativeElement as HTMLElement).textContent.trim();

  it('keeps one list, shows the newest photo, and deletes the one that was looked at', async () => {
    await refresh();
    expect(screen.form.valid).toBe(false);
    for (const name of ['a', 'b', 'c', 'd']) screen.field.add(photo(name));
    await refresh();
    const list = screen.value;
    expect(names()).toBe('abcd');
    expect(text()).toContain('+ 3');
    expect((page.nativeElement as HTMLElement).querySelector('img')!.src).toContain('/_app_file_/d.jpg');

    preview.mockResolvedValue({ deleted: 2 });
    await screen.field.preview();
    expect(names()).toBe('abd');
    // The same array, not an equal one: adding and deleting change it in place.
    expect(screen.value).toBe(list);
    // Four photos added and one deleted.
    expect(screen.saves).toBe(5);
    // The preview was closed without deleting, so nothing more is reported.
    preview.mockResolvedValue(undefined);
    await screen.field.preview();
    expect(screen.saves).toBe(5);
  });

  it('is unanswered again when the last photo of a required list was deleted', async () => {
    await refresh();
    screen.field.add(photo('a'));
    expect(screen.form.valid).toBe(true);
    preview.mockResolvedValue({ deleted: 0 });
    await screen.field.preview();
    expect(screen.value).toEqual([]);
    // The required validator of Angular takes an empty list for a missing answer.
    expect(screen.form.valid).toBe(false);
  });

  it('holds a single photo, from wherever it comes, until it is deleted', async () => {
    screen.several = false;
    // Set before the first refresh, so the field starts with this photo.
    screen.value = new Image({ aws: 'https://files/1' });
    await refresh();
    expect((page.nativeElement as HTMLElement).querySelector('img')!.src).toBe('https://files/1');
    expect((page.nativeElement as HTMLElement).querySelector('[camera-dialog]')).toBeNull();
    preview.mockResolvedValue({ deleted: 0 });
    await screen.field.preview();
    expect(screen.value).toBeUndefined();
    expect(screen.form.valid).toBe(false);
  });
});
