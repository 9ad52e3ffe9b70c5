/*
 * Splits the one list of ShiftDAO into three tabs: the user's own shifts, those with a swap
 * request, and the rest as a market. The split is repeated at each change detection, which also
 * sets the badges and picks the shifts that count down. Loading only fills the DAO and sets two
 * flags for the template. The chosen tab lives in the navigation parameters as a number, is read
 * once when the screen is built and is written back at each change.
 */
import { Component, DoCheck, ViewChild, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  cloudOfflineOutline,
  informationCircleOutline,
  people,
  peopleOutline,
  storefront,
  storefrontOutline,
  swapHorizontal,
  swapHorizontalOutline,
} from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { nextShiftCases } from 'core/module/shifts/nextShiftCases';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseMarketOffer } from 'core/module/shifts/ui/market/ShiftCaseMarketOffer';
import { ShiftCaseSwapOffer } from 'core/module/shifts/ui/market/ShiftCaseSwapOffer';
import { ShiftCaseCard } from 'core/module/shifts/ui/ShiftCaseCard';
import { ShiftDays } from 'core/module/shifts/ui/ShiftDays';
import { UserDAO } from 'core/module/user/UserDAO';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({
  cloudOfflineOutline,
  informationCircleOutline,
  people,
  peopleOutline,
  storefront,
  storefrontOutline,
  swapHorizontal,
  swapHorizontalOutline,
});

interface ShiftTab extends Tab {
  cases: ShiftCase[];
}

interface ShiftsParams {
  /** The number of the tab to begin with. */
  tab?: number | string | null;
}

/** When the user works, which shifts change hands, and which are still free. */
@Component({
  selector: 'shift-cases-view',
  imports: [
    EmptyList,
    FetchRequest,
    HeaderTitleElement,
    IonContent,
    IonIcon,
    ShiftCaseCard,
    ShiftCaseMarketOffer,
    ShiftCaseSwapOffer,
    ShiftDays,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './ShiftCasesView.html',
})
export class ShiftCasesView implements DoCheck {
  readonly own: ShiftTab = { title: 'SHIFTS', icon: 'people-outline', cases: [] };
  readonly requests: ShiftTab = { title: 'SHIFT_SWAP_REQUESTS', icon: 'swap-horizontal-outline', cases: [] };
  readonly market: ShiftTab = { title: 'SHIFTS_MARKET', icon: 'storefront-outline', cases: [] };
  /**
   * The position is the number that the parameters carry, and the dialog for push messages relies
   * on it too: 0 own, 1 requests, 2 market. A new order has to be made in both places.
   */
  readonly tabs = [this.own, this.requests, this.market];
  /** Those that count down, or tell that they are over. */
  counting: ShiftCase[] = [];
  /** Only then does an empty list tell that there is nothing. */
  isLoaded = false;
  hasFailed = false;
  private readonly shifts = inject(ShiftDAO);
  private readonly states = inject(StateService);
  private readonly user = inject(UserDAO).getCurrent();
  /**
   * Has to stand below tabs and states, as fields are set from top to bottom. The text "1" gives
   * the requests, a missing number the own shifts, and so does one without a tab, such as 7.
   */
  private shown = this.tabs[Number(this.params.tab ?? 0)] ?? this.own;
  @ViewChild(IonContent) private readonly content?: IonContent;

  /**
   * Arrow functions in fields keep their this when they are handed on as plain values.
   */
  readonly abort = () => this.shifts.cancel('fetchShiftCases');
  readonly fetch = async (isReload = false): Promise<void> => {
    try {
      await this.shifts.refresh();
      // Reached only if the load succeeds, so a failed first load leaves it false.
      this.isLoaded = true;
      if (isReload) void this.content?.scrollToTop();
    } catch (failure) {
      this.hasFailed = true;
      // Passed on so that the caller learns of the failure as well.
      throw failure;
    }
  };

  get tab(): ShiftTab {
    return this.shown;
  }

  /** The screen comes back with it after a restart. */
  set tab(tab: ShiftTab) {
    this.shown = tab;
    // Changes the parameters in place and does not navigate.
    this.params.tab = this.tabs.indexOf(tab);
  }

  private get params(): ShiftsParams {
    return this.states.getParams<ShiftsParams>();
  }

  /** The list is filled anew wherever somebody loads it. */
  ngDoCheck(): void {
    const { user } = this;
    if (!user) return;
    const all = this.shifts.list() ?? [];
    const isOwn = (one: ShiftCase) => one.isAssignedTo(user);
    this.own.cases = all.filter(isOwn);
    // An own shift with a swap request stands in two tabs, here and among the own ones. The market
    // takes only what is in neither.
    this.requests.cases = all.filter(({ swapRequest }) => swapRequest);
    this.market.cases = all.filter((one) => !one.swapRequest && !isOwn(one));
    // An empty tab gets undefined instead of a badge with 0.
    for (const tab of this.tabs) tab.badge = tab.cases.length || undefined;

    for (const one of this.own.cases) one.tick();
    // Takes one shift even if several begin together, and none when nothing lies ahead. The own
    // shifts have been ticked before, as the choice reads canBeStarted and end.diff.
    const [next] = nextShiftCases(this.own.cases, user);
    // A shift whose end.diff is 0 or less is over and stays in, as do all that can be started, not
    // just the next.
    this.counting = this.own.cases.filter((one) => one === next || one.canBeStarted || one.end.diff! <= 0);
  }

  open({ id: shiftId }: ShiftCase): void {
    void this.states.go(State.SHIFT, { shiftId });
  }
}
