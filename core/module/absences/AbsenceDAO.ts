import { Injectable, inject } from '@angular/core';
import type { Absence } from 'core/module/absences/Absence';
import { AbsenceBroker } from 'core/module/absences/AbsenceBroker';
import { AbsenceMapper } from 'core/module/absences/AbsenceMapper';
import type { AbsenceRecord, AbsenceRequest, AbsenceSimulation } from 'core/module/absences/AbsenceRecord';
import { type Absences, AbsenceSessionStorage } from 'core/module/absences/AbsenceSessionStorage';
import type { AbsenceType } from 'core/module/absences/AbsenceType';
import { VacationContingent } from 'core/module/absences/VacationContingent';
import { type PartName, PartsDAO } from 'core/module/parts/PartsDAO';
import { Status } from 'core/module/status/Status';
import type { Image } from 'core/utils/camera/Image';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { RequestDescription } from 'core/utils/http/HTTPReqOptions';
import { ResultResolverService } from 'core/utils/http/ResultResolverService';

type Canceller = PromiseLike<unknown>;

/** The absences of the user and his days of leave, also without a connection. */
@Injectable({ providedIn: 'root' })
export class AbsenceDAO extends PartsDAO<Absence> {
  protected readonly parts: readonly PartName[] = ['comments', 'files', 'changes'];
  protected readonly session = inject(AbsenceSessionStorage);
  private readonly broker = inject(AbsenceBroker);
  private readonly mapper = inject(AbsenceMapper);
  private readonly resolver = inject(ResultResolverService);
  /** Photos on their way: a try that fails after that leaves them in the form. */
  private readonly queued = new WeakSet<Image>();

  /** What the last fetch has brought. */
  list(): Absences {
    return this.session.getAbsences();
  }

  find(absenceId: unknown): Absence | undefined {
    return this.owners().find(({ id }) => id === Number(absenceId));
  }

  current<O extends Absence>(absence: O): O {
    return (this.find(absence.id) as O | undefined) ?? absence;
  }

  map(record: AbsenceRecord): Absence {
    return this.mapper.map(record);
  }

  /** Without a canceller, `fetchAbort` ends it. */
  async fetchAbsences(canceller?: Canceller): Promise<Absence[]> {
    const reply = canceller
      ? await this.broker.fetchAbsences(canceller)
      : await this.makeCancellable(this.broker, 'fetchAbsences', null);
    return this.resolver.resolve(reply).map((record) => this.mapper.map(record));
  }

  async getSummary(canceller?: Canceller): Promise<VacationContingent> {
    const { VACATION: spent = 0, VACATION_DAYS_LEFT: daysLeft } = canceller
      ? await this.broker.getSummary(canceller)
      : await this.makeCancellable(this.broker, 'getSummary', null);
    // Not everybody is entitled to leave.
    return new VacationContingent(daysLeft === undefined ? {} : { days: spent + daysLeft, daysLeft });
  }

  /** Brings the list up to date. When that fails it stays as it was. */
  async fetch(canceller?: Canceller): Promise<Absences> {
    await this.refresh(canceller).catch(() => undefined);
    return this.list();
  }

  /** The same for a user who wants to know whether it has succeeded. */
  refresh(canceller?: Canceller): Promise<void> {
    const load = async () => [await this.fetchAbsences(canceller), await this.getSummary(canceller)] as const;
    return this.loadLatest('absences', load, ([absences, summary]) => {
      for (const absence of absences) this.keepParts(absence, this.find(absence.id));
      void this.session.setAbsences(absences, summary);
    });
  }

  fetchAbort(): void {
    this.cancel('fetchAbsences');
    this.cancel('getSummary');
  }

  async getAbsenceTypes(canceller?: Canceller): Promise<AbsenceType[]> {
    const records = await this.broker.getAbsenceTypes(canceller);
    return records.map((record) => this.mapper.mapType(record));
  }

  /** What it would cost. Who asks again by himself says so: that is no sign of life of the user. */
  simulate(
    { type, start, end, wholeDay }: Absence,
    isAutomated = false,
    canceller?: Canceller,
  ): Promise<AbsenceSimulation> {
    const request = { absenceTypeId: type?.id, start: start.iso, end: end.iso, wholeDay: !!wholeDay };
    return this.broker.simulate(request, isAutomated, canceller);
  }

  /** From then on the absence has its id, and its photos are on their way. */
  async submit(absence: Absence, canceller?: Canceller): Promise<void> {
    const request = requestOf(absence);
    // With an id it comes from a try whose last step has failed.
    const known = absence.id === undefined ? await this.create(absence, request, canceller) : undefined;
    const photos = (absence.attachments ?? []).filter((photo) => !this.queued.has(photo));
    // The request itself is made, whatever becomes of them.
    await Promise.allSettled(
      photos.map(async (photo) => {
        await this.uploadImage(absence, photo);
        this.queued.add(photo);
      }),
    );
    const hasChanged = !known || !isSamePeriod(known, request) || (known.notes ?? '') !== (request.notes ?? '');
    if (hasChanged) await this.broker.edit(absence.id, request, canceller);
    await this.fetchAnew(canceller);
  }

  async edit(absence: Absence, canceller?: Canceller): Promise<void> {
    await this.broker.edit(absence.id, requestOf(absence), canceller);
    await this.fetchAnew(canceller);
  }

  async delete({ id }: Absence, canceller?: Canceller): Promise<void> {
    await this.broker.delete(id, canceller);
    await this.fetchAnew(canceller);
  }

  protected owners(): Absence[] {
    return this.session.get()?.entries ?? [];
  }

  protected routeOf({ id }: Absence): string {
    return `absence/${id}`;
  }

  protected describeUpload({ type }: Absence): RequestDescription {
    return { type: 'ABSENCE_UPLOAD', details: type?.name };
  }

  /** Gives what the server knows of it, which is older when it has an earlier try whose answer was lost. */
  private async create(absence: Absence, request: AbsenceRequest, canceller?: Canceller): Promise<AbsenceRequest> {
    const before = this.list().entries ?? (await this.fetchAbsences(canceller));
    const earlier = await this.recognise(absence, canceller);
    if (earlier) return earlier;
    try {
      absence.id = await this.broker.submit(request, canceller);
      return request;
    } catch (failure) {
      if (!isRefused(failure)) {
        (absence.unanswered ??= []).push({ request, listed: before.map(({ id }) => id!) });
        throw failure;
      }
      // The earlier try may have arrived only now, and be what is in the way.
      const late = await this.recognise(absence, canceller);
      if (!late) throw failure;
      return late;
    }
  }

  /** The server has made an absence of this kind for these days since it was asked for: it gives this one its id. */
  private async recognise(absence: Absence, canceller?: Canceller): Promise<AbsenceRequest | undefined> {
    if (!absence.unanswered?.length) return undefined;
    const listed = await this.fetchAbsences(canceller);
    for (const { request, listed: before } of absence.unanswered) {
      const isMade = (one: Absence) => !before.includes(one.id!) && one.status !== Status.REJECTED;
      const made = listed.find((one) => isMade(one) && isSamePeriod(requestOf(one), request));
      if (!made) continue;
      absence.id = made.id;
      return request;
    }
    return undefined;
  }

  /** After a change: a list that is on its way may not have it yet. The user need not wait for the end. */
  private async fetchAnew(canceller?: Canceller): Promise<void> {
    const fetch = async () => {
      await Promise.allSettled([this.getRunning('fetchAbsences'), this.getRunning('getSummary')]);
      await this.fetch();
    };
    await Promise.race([fetch(), ...(canceller ? [canceller] : [])]);
  }
}

/** Otherwise the server may have done its work, whatever it has said or not said. */
function isRefused(failure: unknown): boolean {
  return failure instanceof HTTPReject && !!failure.stack && !failure.internalError;
}

function isSamePeriod(one: AbsenceRequest, other: AbsenceRequest): boolean {
  return one.absenceTypeId === other.absenceTypeId && one.start === other.start && one.end === other.end;
}

/** To be saved, a whole day is its date on the wall, and a part of a day an instant. */
function requestOf({ type, start, end, wholeDay, notes }: Absence): AbsenceRequest {
  const [from, to] = [start, end].map(({ date, iso }) => (wholeDay ? `${date}T00:00:00` : iso));
  return { absenceTypeId: type?.id, start: from, end: to, wholeDay: !!wholeDay, notes };
}
