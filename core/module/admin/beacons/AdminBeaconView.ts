/*
 * Lists the beacons that the phone hears and leads a supervisor through setting one up: name it,
 * save it to the site, measure its threshold, and go on to the tour if he came from one. Entering
 * the screen borrows the scanner and listens for lost beacons; leaving undoes both. openDialog and
 * saveBeacon call each other: a saved beacon has an id, and the id makes the next dialog the one
 * for the threshold. Since dialogs and server answer late, each step checks after its wait whether
 * it still applies.
 */
import { Component, NgZone, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { bluetoothOutline } from 'ionicons/icons';
import { AssignBeaconDialog } from 'core/module/admin/beacons/AssignBeaconDialog';
import { BeaconLoan } from 'core/module/admin/beacons/BeaconLoan';
import { orderByFetched } from 'core/module/admin/beacons/orderByFetched';
import { ThresholdDialog } from 'core/module/admin/beacons/ThresholdDialog';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconSignalStrength } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSignalStrength';
import type { Tour } from 'core/module/task/tour/Tour';
import * as _ from 'core/utils/_';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { HookService } from 'core/utils/HookService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { ModalService } from 'core/utils/modal/ModalService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SearchField } from 'core/utils/search/SearchField';
import { ToastService } from 'core/utils/toast/ToastService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

// Runs when the module is loaded, so the icon is known before the template asks for it.
addIcons({ bluetoothOutline });

interface BeaconParams {
  zoneId?: number | string;
  /** Set when the beacon is to become a point of this tour. */
  tourId?: number | string;
  tour?: Tour | null;
}

/** What the server says to a new beacon. */
interface Assignment {
  /**
   * Without a createId the beacon counts as not saved, whatever else the answer holds.
   */
  result?: { createId?: number } | null;
  error?: { msg?: string | null } | null;
}

/**
 * The dialogs are opened under these names and closed by them in onLost, so both places must use
 * the same ones.
 */
const [ASSIGN, THRESHOLD] = ['AssignBeaconDialog', 'ThresholdDialog'];
const SEARCHED = ['name', 'description', 'classifier', 'mac', 'serial', 'deviceName', 'parent.name'];

/** The beacons around the phone: each gets a site, a name, and the signal strength from which on it counts. */
@Component({
  selector: 'admin-beacon-view',
  imports: [
    BeaconSignalStrength,
    BootstrapPlugin,
    EmptyList,
    HeaderTitleElement,
    IonContent,
    LabelPipe,
    LongList,
    SearchField,
    TapRow,
    TranslatePipe,
  ],
  templateUrl: './AdminBeaconView.html',
})
export class AdminBeaconView {
  readonly beacons = inject(BeaconScanner);
  readonly dependencies = this.beacons.getDependencies();
  dependenciesResolved = false;
  search = '';
  tour?: Tour | null;
  /** Of the open dialog. */
  selectedBeacon?: Beacon;
  private readonly dao = inject(BeaconDAO);
  private readonly hooks = inject(HookService);
  private readonly loan = inject(BeaconLoan);
  private readonly modals = inject(ModalService);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly zone = inject(NgZone);
  private params: BeaconParams = {};
  /** Only while the screen is shown. */
  private deregister?: () => void;

  /**
   * Filtered and sorted anew on each read, so it follows the scanner's list and the search text
   * without any notice.
   */
  get shown(): Beacon[] {
    return orderByFetched(searchFilter(this.beacons.aList, this.search, SEARCHED))!;
  }

  beforeEnter(): void {
    this.params = this.states.getParams<BeaconParams>();
    this.tour = this.params.tour;
    const { BLUETOOTH_ADVERTISEMENT_REMOVED } = this.hooks.HOOK;
    // The listener runs inside Angular's zone, so the view is refreshed even when the message
    // comes from a callback outside it.
    this.deregister = this.hooks.register(BLUETOOTH_ADVERTISEMENT_REMOVED, (lost: Beacon) =>
      this.zone.run(() => this.onLost(lost)),
    );
    // Not awaited: the screen need not wait for the phone to change its scan.
    void this.loan.begin();
  }

  beforeLeave(): void {
    this.deregister?.();
    // Also tells saveBeacon that the screen is gone, so that it opens no further dialog. A second
    // call of beforeLeave finds nothing to deregister.
    this.deregister = undefined;
    void this.loan.end();
  }

  /**
   * An arrow function, so that it keeps its view when it is handed over as a callback.
   */
  readonly dependencyStatusChanged = (resolved: boolean): void => {
    this.dependenciesResolved = resolved;
  };

  /** An assigned beacon is asked for its threshold, another one for its name. */
  async openDialog(beacon: Beacon): Promise<void> {
    // Set before the dialog opens, because onLost finds out from it whether a lost beacon concerns
    // the open dialog.
    this.selectedBeacon = beacon;
    // The dialog works on the beacon itself, not on a copy: what it writes there is what
    // saveBeacon sends afterwards.
    const dialog = { scopeParams: beacon, backdropClickToClose: false };
    // Decided once before the wait, so that the step after the dialog fits the dialog that was
    // shown, even if the beacon gets its id meanwhile.
    const isAssigned = _.isDefined(beacon.id);
    const isDone = isAssigned
      ? await this.modals.ask<Beacon, true>({ ...dialog, component: ThresholdDialog, name: THRESHOLD })
      : await this.modals.ask<Beacon, true>({ ...dialog, component: AssignBeaconDialog, name: ASSIGN });
    // Another beacon may have been selected during the wait, and its selection must stay.
    if (this.selectedBeacon === beacon) this.selectedBeacon = undefined;
    // A dialog closed without true ends here, with nothing saved and no step towards the tour.
    if (!isDone) return;
    if (isAssigned) this.continueTour(beacon);
    else await this.saveBeacon(beacon);
  }

  /** The server may answer much later: the next beacon, which is being named then, keeps its dialog. */
  async saveBeacon(beacon: Beacon): Promise<void> {
    // The text "11" becomes 11. A missing site becomes NaN and an empty text 0, and the check
    // below refuses both.
    const zoneId = Number(this.params.zoneId);
    // The server would refuse it some time, and nobody would hear of that.
    if (!beacon.mac || !zoneId) return this.toasts.showLongToast('UNEXPECTED_ERROR');
    // An answer of null or undefined becomes an empty object, which ends at the check for createId
    // without a message.
    const { result, error } = ((await this.dao.saveBeacon({ id: zoneId }, beacon)) ?? {}) as Assignment;
    // The view serves two screens, and on either of them the answer is still of use. Anywhere else
    // it ends here, before a popup or dialog could disturb what he does now.
    if (![State.ADMIN_BEACONS, State.ADMIN_TOUR_POINT_BEACON_CREATE].some((screen) => this.states.is(screen))) return;
    if (error?.msg === 'DUPLICATE') void this.popups.create({ isAlert: true, titleI18n: 'BEACON_DUPLICATE' });
    if (!result?.createId) return;
    this.toasts.showLongToast('BEACON_SAVED');
    // The id must be set before the dialog is opened again below, or the beacon would be asked for
    // its name once more.
    beacon.id = result.createId;
    this.beacons.sync(beacon);
    // False when the beacon was lost meanwhile or when another object has taken its place in the
    // scanner's list.
    const isHeard = this.beacons.oList[beacon.classifier!] === beacon;
    // Needs a shown screen, a beacon in range and no other open dialog. The repeated call cannot
    // go round in circles, as a beacon with an id never reaches saveBeacon from there.
    if (this.deregister && isHeard && !this.modals.isOpen()) await this.openDialog(beacon);
  }

  private continueTour(checkPoint: Beacon): void {
    const { tour, tourId } = this.params;
    // Without a tour the threshold is the last step and the list simply stays.
    if (tourId) void this.states.go(State.ADMIN_TOUR_POINT_CREATE_FROM_TAG, { tour, tourId, checkPoint });
  }

  private onLost({ classifier }: Beacon): void {
    // Compared by classifier, so the lost beacon need not be the same object as the selected one.
    if (!this.selectedBeacon || this.selectedBeacon.classifier !== classifier) return;
    // Which of the two is open is not recorded here, so both names are closed. No result is
    // passed, so openDialog does not go on to save.
    for (const name of [ASSIGN, THRESHOLD]) this.modals.close({ name });
    this.toasts.showLongToast('LOST_SIGNAL_TO_BEACON');
  }
}
