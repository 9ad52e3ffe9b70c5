import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonCheckbox, IonContent, IonIcon, IonToggle } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline, locationOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Image } from 'core/utils/camera/Image';
import { ImageField } from 'core/utils/forms/image/ImageField';
import { RequiredTrue } from 'core/utils/forms/RequiredTrue';
import { SignatureField } from 'core/utils/forms/signature/SignatureField';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ createOutline, locationOutline });

@Component({
  selector: 'style-guide-form-view',
  imports: [
    FormsModule,
    HeaderTitleElement,
    ImageField,
    IonButton,
    IonCheckbox,
    IonContent,
    IonIcon,
    IonToggle,
    RequiredTrue,
    SignatureField,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './StyleGuideFormView.html',
})
export class StyleGuideFormController {
  readonly text = LoremIpsum;
  readonly texts = { optional: '', required: '' };
  readonly number: { regex?: number } = {};
  readonly areas = { optional: '', required: '' };
  readonly checks = { required: false, long: false };
  readonly toggles = { long: false, required: false };
  readonly pictures: { field?: Image; oneLiner?: Image; several?: Image[] } = {};
  readonly signature: { value?: string } = {};
  hasInfo = true;

  print(values: object): void {
    console.log(JSON.stringify(values, null, 2));
  }

  tell(event: string, value?: unknown): void {
    console.log(event, value ?? '');
  }
}
