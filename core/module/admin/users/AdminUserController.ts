/*
 * Assigns a scanned card to the user from the navigation params, or removes the one he has. Both
 * ways run through save, which lets one job work at a time and reports its failure. A scan first
 * asks who owns the card; only one that nobody has is assigned, and otherwise a warning tells why
 * not.
 */
import { Component, inject } from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import { AdminActions, nothingIfUnknown, refusalOf } from 'core/module/admin/AdminActions';
import { onTag } from 'core/module/admin/tags/onTag';
import type { AdminUserParams } from 'core/module/admin/users/AdminUserPreloader';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import type { UserRecord } from 'core/module/user/UserRecord';
import * as _ from 'core/utils/_';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { StateService } from 'core/utils/navigation/StateService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { PopupService } from 'core/utils/popup/PopupService';
import { escapeHtml, type KeyOrText, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Waits for the identity card of a user, or takes it from him. */
@Component({
  selector: 'admin-user-view',
  imports: [HeaderTitleElement, IonButton, IonContent, NfcInfo, TranslatePipe, UserNamePipe],
  template: `
    <header-title [main]="'ADD_ID_CARD' | translate" />
    <ion-content>
      <div class="screen">
        <h2>{{ oUser | userName }}</h2>
        <nfc-info class="card" label="SCAN_ID_CARD" />
        @if (oUser?.tagId && !bSaving) {
          <ion-button class="full danger" (click)="deleteAssociation()">
            {{ 'ID_CARD_DELETE_ASSOCIATION' | translate }}
          </ion-button>
        }
      </div>
    </ion-content>
  `,
})
export class AdminUserController {
  oUser?: User | null;
  bSaving = false;
  private readonly actions = inject(AdminActions);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly users = inject(UserDAO);

  constructor() {
    // The card is matched with oUser at the moment of the scan, not of this call; as long as there
    // is no user, save drops it.
    onTag((tagId) => this.onCard(tagId));
  }

  beforeEnter(): void {
    this.oUser = this.states.getParams<AdminUserParams>().user;
  }

  afterEnter(): void {
    if (!this.oUser) void this.states.goBack({ fast: true });
  }

  deleteAssociation(): Promise<void> {
    return this.save(async (user) => this.assign(user, '', 'ID_CARD_ASSOCIATION_DELETED'));
  }

  /**
   * For user 7, an owner with id 7 means that he has this card already, and an owner with id 9
   * brings a warning with the names of that user. Null leads to the assignment. Undefined means
   * that the question got no answer, and nothing more happens.
   */
  private onCard(tagId: string): Promise<void> {
    return this.save(async (user) => {
      try {
        const owner = await this.findOwner(tagId);
        if (owner === null) await this.assign(user, tagId, 'ID_CARD_ASSOCIATION_ADDED');
        else if (owner?.id === user.id) this.warn('ID_CARD_ALREADY_ASSIGNED', { tagId });
        else if (owner) this.warn('ID_CARD_ALREADY_ASSIGNED_TO_OTHER_USER', { tagId, ...namesOf(owner) });
      } catch (error) {
        // Here this refusal tells that the card belongs to another group. Other errors are thrown
        // on to save, which reports them.
        if (refusalOf(error) !== 'NOT_ALLOWED') throw error;
        this.warn('ID_CARD_ALREADY_ASSIGNED_TO_OTHER_GROUP', { tagId });
      }
    });
  }

  /**
   * A call during another is dropped, not queued. Nothing is awaited between the check and setting
   * bSaving, so two scans in quick succession cannot both pass. The finally clause frees the lock
   * after a failure too; otherwise the screen would ignore cards from then on.
   */
  private async save(work: (user: User) => Promise<void>): Promise<void> {
    const user = this.oUser;
    if (!user || this.bSaving) return;
    this.bSaving = true;
    try {
      await work(user);
    } catch (error) {
      this.actions.tellFailure(error);
    } finally {
      this.bSaving = false;
    }
  }

  /** Null for a card that nobody has. */
  private findOwner(tagId: string): Promise<UserRecord | null | undefined> {
    return this.actions.ask(async (canceller) => {
      const reply = await this.users.getTagInfo(tagId, canceller).catch(nothingIfUnknown);
      // Null and undefined must stay apart: null allows the assignment, while undefined comes from
      // ask and does not.
      return reply?.data.result?.id ? reply.data.result : null;
    });
  }

  /**
   * The user is changed only after the server has agreed, so a failed attempt leaves his former
   * tagId in place. Deleting takes the same path.
   */
  private async assign(user: User, tagId: string, success: KeyOrText): Promise<void> {
    const { id } = user;
    if (!(await this.actions.ask((canceller) => this.users.assignTagToUser({ id, tagId }, canceller)))) return;
    user.tagId = tagId;
    await this.actions.finish(success);
  }

  /** Translated here: the settings of a popup go into the log, and the id of a card must not. */
  private warn(text: KeyOrText, values: Record<string, string | undefined>): void {
    // The values are escaped because the text is shown as HTML; a missing one becomes empty text.
    const template = translate(
      text,
      _.mapValues(values, (value) => escapeHtml(value ?? '')),
    );
    // Not awaited: save ends and bSaving is cleared without the popup having to be closed first.
    void this.popups.create({ isAlert: true, titleI18n: 'WARNING', template });
  }
}

/**
 * Last name 'A' and first name 'B' give 'A, B'. The filter drops a missing part, so that no comma
 * is left over.
 */
function namesOf({ username, lastName, firstName }: UserRecord) {
  return { username, name: [lastName, firstName].filter(Boolean).join(', ') };
}
