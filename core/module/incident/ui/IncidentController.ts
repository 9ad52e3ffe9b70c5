/*
 * Drives the screen on which an incident is written, from entering it to saving or giving up. Its
 * fields pick up the incident of the session or begin a new one, filled in from the tour, the last
 * scan and a stored draft. Handlers change that one object and then call persist(), so that a
 * restart finds what was entered. Entering registers hooks and the back button, and leaving undoes
 * both. submit() hands the incident to IncidentDAO, while a type's form is filled in on a further
 * screen that reads the same session.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  alertCircleOutline,
  closeOutline,
  createOutline,
  documentTextOutline,
  locationOutline,
  navigateOutline,
} from 'ionicons/icons';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import { TypeForm } from 'core/module/incident/ui/TypeForm';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { TourService } from 'core/module/task/tour/TourService';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { DatePickerField } from 'core/utils/dateUtils/DatePickerField';
import { TimePickerField } from 'core/utils/dateUtils/TimePickerField';
import { ImageField } from 'core/utils/forms/image/ImageField';
import { ValidNumber } from 'core/utils/forms/number/ValidNumber';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { dayjs } from 'core/utils/helpers/dayjs';
import { HookService } from 'core/utils/HookService';
import { SafeExit } from 'core/utils/navigation/SafeExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({
  alertCircleOutline,
  closeOutline,
  createOutline,
  documentTextOutline,
  locationOutline,
  navigateOutline,
});

/** Whoever types goes on typing. */
const TYPING_MS = 2000;
const DOUBLE_TAP_MS = 2000;

/** Something has happened, and is written down. */
@Component({
  selector: 'incident-view',
  imports: [
    DatePickerField,
    FormsModule,
    HeaderTitleElement,
    ImageField,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    SingleChoice,
    TimePickerField,
    TranslatePipe,
    ValidNumber,
  ],
  templateUrl: './IncidentView.html',
  styleUrl: './IncidentView.scss',
  providers: [SafeExit, TypeForm],
})
export class IncidentController {
  readonly TYPING_MS = TYPING_MS;
  readonly initialZone = inject(ZoneDAO).getCurrent();
  readonly hasFormsModule = !!inject(DeviceDAO).getSettings()?.hasFormsModule;
  readonly exit = inject(SafeExit);
  readonly typeForm = inject(TypeForm);
  private readonly backButton = inject(BackButtonService);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly hooks = inject(HookService);
  private readonly incidents = inject(IncidentDAO);
  private readonly leaving = inject(IncidentExit);
  private readonly pictures = inject(PictureService);
  private readonly popups = inject(PopupService);
  private readonly session = inject(IncidentSessionStorage);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly tour = inject(TourService);
  /** Written in an earlier session. */
  private isDraft = false;
  /** After a restart the one that was being written. */
  readonly incident = this.session.get() ?? this.begin(this.initialZone);
  readonly types = (this.initialZone?.incidentTypes ?? []).map(
    ({ id, name, description, form }) =>
      new SelectEntry({
        id,
        name,
        description,
        ...(form && { highlight: form.name, highlightIcon: 'document-text-outline' }),
      }),
  );
  /**
   * Found by id among the entries above, so the selection is one of the offered objects. It needs
   * incident and types to be initialised first.
   */
  type = this.types.find(({ id }) => id === this.incident.type?.id);
  readonly photos = this.incident.attachedPicturePaths.map((path) => new Image({ path: path as string }));
  private clean: (() => void)[] = [];

  /** The clock of the phone itself is not the user's fault. */
  get validDate(): boolean {
    const { date, time, isTimeChosen } = this.incident;
    // A chosen moment has to lie in the past: 14:30 chosen at 14:29 is not valid.
    return !isTimeChosen || dayjs(`${date}T${time}`).isBefore(dayjs());
  }

  beforeEnter(): void {
    const { APP_PAUSED, CHECKPOINT_SCAN } = this.hooks.HOOK;
    // What register() returns undoes the registration, so beforeLeave() only has to run through
    // this list.
    this.clean = [
      this.hooks.register(CHECKPOINT_SCAN, (scanned: CheckPoint) => this.moveTo(scanned)),
      // The time that would store what was typed stands still while the app is not in front.
      this.hooks.register(APP_PAUSED, () => this.persist()),
      () => this.typeForm.cancel(),
    ];
    // The type of a restored incident or a draft may have its form by name only. Without a form,
    // or with its fields present, this returns at once.
    void this.typeForm.fetch(this.incident.type);
    // The screen that a killed app comes back to is entered without a direction.
    if (this.states.direction === undefined) void this.takeLatePicture();
  }

  afterEnter(): void {
    if (!this.initialZone) return void this.states.goBack({ fast: true }); // somebody has come here by an address
    // confirmAbort is an arrow function in a field, so it keeps its `this` when it is handed over.
    this.backButton.setListener(this.confirmAbort);
    // The queue may already have taken the incident this draft was kept from. leaveSaved() then
    // finishes it and goes back, instead of letting it be sent again.
    if (this.isDraft) void this.leaving.leaveSaved();
  }

  beforeLeave(): void {
    // splice(0) empties the list while handing it out, so no step runs twice if the screen is left
    // again.
    for (const step of this.clean.splice(0)) step();
    this.backButton.unSetListener();
    this.leaving.forget();
  }

  persist(delayMs?: number): void {
    // Without a delay, or with 0, it is stored at once. Otherwise the incident's own key ties
    // together the calls that wait.
    if (!delayMs) void this.session.update();
    else this.time.waitForLast(this.incident.$s.h, () => this.session.update(), delayMs);
  }

  dateChanged(): void {
    // From here on validDate checks the moment, and IncidentProxy sends it even when the incident
    // has no form.
    this.incident.isTimeChosen = true;
    this.persist();
  }

  setType(chosen: SelectEntry | undefined): void {
    // The entry of the list has no form fields, so the type itself is looked up at the site.
    const type = this.initialZone?.incidentTypes.find(({ id }) => id === chosen?.id);
    if (type !== this.incident.type) this.incident.formCase = undefined; // the entries of another form
    this.incident.type = type;
    this.persist();
    // Also needed when the choice is cleared: fetch() first cancels the load for the previous
    // type.
    void this.typeForm.fetch(type);
  }

  photosChanged(): void {
    // The photos are edited in their own list; the incident holds just the paths and has to be
    // brought into line after a change.
    this.incident.attachedPicturePaths = this.photos.map(({ path }) => path!);
    this.persist();
  }

  async unsetCheckPoint(): Promise<void> {
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'CHECKPOINT',
      templateI18n: 'UNLINK_CHECKPOINT',
      okTextI18n: 'REMOVE',
      okType: 'button-assertive',
      cancelTextI18n: 'ABORT_FORM',
    });
    if (!isConfirmed) return;
    // The tour point has to go as well, since its id would be sent and still name the place.
    this.incident.checkpoint = this.incident.tourpoint = undefined;
    this.persist();
  }

  submit(): Promise<void> {
    return this.exit.leaveAfter(async () => {
      const ticket = await this.incidents.saveIncident(this.incident);
      // Without a stored ticket there is no message to hand to leaveAfter().
      return ticket.isStored() ? 'INCIDENT_SAVED' : undefined;
    });
  }

  redirectToForm(): void {
    if (this.time.tempLock('incident', DOUBLE_TAP_MS)) return;
    // Both targets count as incident screens in isWritingIncident(), which is why forget() leaves
    // the session alone on the way there.
    const isOnTour = this.states.is(State.ZONE_TOUR_INCIDENT);
    void this.states.go(isOnTour ? State.ZONE_TOUR_INCIDENT_FORM : State.ZONE_INCIDENT_FORM);
  }

  /** At the back button. */
  readonly confirmAbort = async (): Promise<void> => {
    if (await this.mayLeave()) await this.states.goBack({ fast: true });
  };

  async mayLeave(): Promise<boolean> {
    return !this.exit.isLeaving && this.leaving.mayLeave(); // not while it is being saved
  }

  private begin(zone: Zone | undefined): Incident {
    // It may be one of another site: a beacon on the way, or a scan while the last incident was written.
    const scanned = this.checkpoints.getLastScanned();
    const isHere = zone?.checkpoints.some(({ id }) => id === scanned?.id);
    // The request id outlives a restart with the incident: finishSaved() asks the queue for it,
    // and the ids of the photos are built from it, as in "abc-photo-0" for the first.
    const incident = new Incident({ zone, checkpoint: isHere ? scanned : undefined, requestId: _.randomString() });
    const { oTourCase: tourCase, oZone } = this.tour;
    if (tourCase) {
      const tourpoint = tourCase.currentTourPointCase?.tourPoint;
      // On a tour its own zone replaces the current one. A current tour point also replaces the
      // scanned checkpoint; without one, the scanned checkpoint stays.
      Object.assign(incident, { zone: oZone, tour: tourCase.task });
      if (tourpoint) Object.assign(incident, { tourpoint, checkpoint: tourpoint.checkpoint });
    }
    // Taken after the place is filled in and before the draft is added: a prefilled checkpoint
    // does not count as written, but what the draft brings does.
    incident.begunAs = this.leaving.hashOf(incident);
    const draft = zone && new IncidentDraftStorage().take(zone);
    // isDraft has to be declared above incident. Its initialiser would otherwise run after begin()
    // and set it back to false.
    this.isDraft = !!draft;
    Object.assign(incident, draft);
    void this.session.set(incident);
    return incident;
  }

  /** The report names one place only. */
  private moveTo(scanned: CheckPoint): void {
    if (scanned.functions.logout && !this.tour.oTourCase) return; // he leaves, and has written of another place
    const { incident } = this;
    // A tour point hides the checkpoint when the incident is sent. If it belongs to checkpoint 5
    // and 9 is scanned, it is dropped so that 9 is reported.
    if (incident.tourpoint?.checkpoint?.id !== scanned.id) incident.tourpoint = undefined;
    incident.checkpoint = scanned;
    incident.zone = scanned.parent ?? incident.zone;
    this.persist();
  }

  /** Android may have ended the app while the camera was open. */
  private async takeLatePicture(): Promise<void> {
    const { incident } = this;
    // The tag ties a cached picture to the incident it was taken for; one with another tag finds
    // no owner here.
    const picture = await this.pictures.getCachedImage((tag) => (tag === incident.$s.h ? incident : undefined));
    if (!picture) return;
    this.photos.push(new Image({ path: picture.path }));
    this.photosChanged();
  }
}
