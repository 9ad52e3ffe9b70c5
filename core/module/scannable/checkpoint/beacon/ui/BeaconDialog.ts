import { Component, inject } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  bluetooth,
  bluetoothOutline,
  globeOutline,
  list,
  listOutline,
  settings,
  settingsOutline,
  time,
  timeOutline,
} from 'ionicons/icons';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconSettings } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSettings';
import { BeaconSignalStrength } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSignalStrength';
import { TimeClock } from 'core/module/timetrack/workTimeTrack/ui/TimeClock';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ScreenExit } from 'core/utils/navigation/ScreenExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TabBar, type Tab } from 'core/utils/tabs/TabBar';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({
  bluetooth,
  bluetoothOutline,
  globeOutline,
  list,
  listOutline,
  settings,
  settingsOutline,
  time,
  timeOutline,
});

/** What the phone hears of the company's beacons, and what it has counted as passed. */
@Component({
  selector: 'beacon-dialog',
  imports: [
    BeaconSettings,
    BeaconSignalStrength,
    EmptyList,
    IonButton,
    IonContent,
    IonIcon,
    ModalHeader,
    TabBar,
    TextTruncate,
    TimeClock,
    TranslatePipe,
  ],
  templateUrl: './BeaconDialog.html',
  styleUrl: './BeaconDialog.scss',
})
export class BeaconDialog {
  readonly modal = inject(ModalHandle);
  readonly scanner = inject(BeaconScanner);
  readonly exit = inject(ScreenExit);
  readonly inRange = countingTab('Beacons', 'bluetooth-outline', () => this.beacons.length);
  readonly timeClock = this.clockTab();
  readonly protocol = countingTab('PROTOCOL', 'list-outline', () => this.scanner.aHistory.length);
  readonly settings: Tab = { title: 'SETTINGS', icon: 'settings-outline' };
  readonly tabs = [this.inRange, this.timeClock, this.protocol, this.settings];
  tab = this.inRange;
  private readonly states = inject(StateService);
  private readonly zoneId = inject(ZoneDAO).getCurrent()?.id;
  private readonly zoneService = inject(ZoneService);

  get beacons(): Beacon[] {
    return Object.values(this.scanner.oList);
  }

  scannedAt({ classifier }: Beacon): string | undefined {
    return this.scanner.oLocked[classifier ?? '']?.scan;
  }

  hasJobs(beacon: Beacon): boolean {
    return !!beacon.jobs && !!this.scannedAt(beacon);
  }

  isElsewhere({ parent }: Beacon): boolean {
    return parent?.id !== undefined && parent.id !== this.zoneId;
  }

  async jumpToZone({ parent }: Beacon): Promise<void> {
    if (!(await this.exit.mayLeave({ siteId: parent?.id }))) return;
    this.modal.close();
    void this.states.go(State.ZONE, { zoneId: parent?.id });
  }

  async jumpToJobs(beacon: Beacon): Promise<void> {
    if (!(await this.exit.mayLeave({ siteId: beacon.parent?.id }))) return;
    this.modal.close();
    void this.zoneService.openCheckPoint(beacon);
  }

  /** For as long as he is near a beacon that may clock him. */
  private clockTab(): Tab {
    const { scanner } = this;
    return {
      title: 'TIME_CLOCK',
      icon: 'time-outline',
      flashes: true,
      get isHidden() {
        const { work } = scanner.oTimeTrack;
        return !work?.start && !work?.stop;
      },
    };
  }
}

function countingTab(title: Tab['title'], icon: string, count: () => number): Tab {
  return {
    title,
    icon,
    get badge() {
      return count() || undefined;
    },
  };
}
