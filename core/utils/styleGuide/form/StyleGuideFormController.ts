/*
 * Holds the values behind the sample form fields, grouped by kind of field, mostly with one
 * property for each variant such as required or optional. The choices come from sampleEntries, and
 * loadThousand resolves at once with a new entry for each sample job. print and tell write values
 * and events to the console; nothing is saved or sent from here.
 */
import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline, flashOutline, locationOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Image } from 'core/utils/camera/Image';
import { DatePickerField } from 'core/utils/dateUtils/DatePickerField';
import { TimePickerField } from 'core/utils/dateUtils/TimePickerField';
import { ImageField } from 'core/utils/forms/image/ImageField';
import { AnyChoice } from 'core/utils/forms/select/choices';
import { MultipleChoice } from 'core/utils/forms/select/MultipleChoice';
import { NumberStepper } from 'core/utils/forms/number/NumberStepper';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { TickChoice } from 'core/utils/forms/select/TickChoice';
import { SignatureField } from 'core/utils/forms/signature/SignatureField';
import { sampleEntries } from 'core/utils/styleGuide/form/sampleEntries';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';
import { sampleJobs } from 'core/utils/styleGuide/sampleJobs';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

// Registers the icons under their dashed names too: createOutline can be used as create-outline.
addIcons({ createOutline, flashOutline, locationOutline });

@Component({
  selector: 'style-guide-form-view',
  imports: [
    DatePickerField,
    FormsModule,
    HeaderTitleElement,
    ImageField,
    IonButton,
    IonContent,
    IonIcon,
    MultipleChoice,
    NumberStepper,
    SignatureField,
    SingleChoice,
    TextTruncate,
    TickChoice,
    TimePickerField,
    TranslatePipe,
  ],
  templateUrl: './StyleGuideFormView.html',
})
export class StyleGuideFormController {
  readonly text = LoremIpsum;
  /**
   * readonly fixes only the reference, here and in the objects below: their properties can still
   * be written.
   */
  readonly texts = { optional: '', required: '' };
  /**
   * Starts without the property rather than with 0, so that an empty field can be told from an
   * entered zero.
   */
  readonly number: { regex?: number } = {};
  readonly areas = { optional: '', required: '' };
  readonly time: { required?: string; optional?: string } = {};
  readonly date: { required?: string; optional?: string } = {};
  /**
   * Built anew for each component, so what was written into the entries is gone when the page is
   * opened with a new one.
   */
  readonly entries = sampleEntries();
  /**
   * A key that is missing means that nothing has been chosen there yet. The multiple choices below
   * work the same way, with an array for each key.
   */
  readonly single: Partial<Record<'required' | 'searched' | 'cleared' | 'text' | 'thousand', AnyChoice>> = {};
  readonly multiple: Partial<Record<'required' | 'searched' | 'text', AnyChoice[]>> = {};
  readonly checks = { required: false, long: false };
  readonly toggles = { long: false, required: false };
  /**
   * The first two hold one image each, the last a whole array.
   */
  readonly pictures: { field?: Image; oneLiner?: Image; several?: Image[] } = {};
  readonly signature: { value?: string } = {};
  readonly answers = [
    { value: 'open', label: 'SWAP_SHIFT_OPTION_1' },
    { value: 'replaced', label: 'SWAP_SHIFT_OPTION_2' },
  ];
  /**
   * Has to be one of the values in answers; it starts with that of the first.
   */
  answer = 'open';
  volume = 40;
  amount = 1;
  hasInfo = true;

  /** As the colleagues of a large company. */
  readonly loadThousand = () =>
    Promise.resolve(
      sampleJobs().map((job) => new SelectEntry({ name: job.name, description: job.place, ref: { job, parent: job } })),
    );

  /**
   * JSON leaves out what is undefined: the untouched number object prints as {}, and the untouched
   * texts print with both of their empty strings.
   */
  print(values: object): void {
    console.log(JSON.stringify(values, null, 2));
  }

  /**
   * Only null and undefined become an empty string; a value of 0 or false is printed as it is.
   */
  tell(event: string, value?: unknown): void {
    console.log(event, value ?? '');
  }
}
