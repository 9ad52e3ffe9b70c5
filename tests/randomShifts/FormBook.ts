import { expect } from 'vitest';
import type { DevServer } from 'server/DevServer';
import type { FormValue } from 'core/module/task/form/FormFieldCase';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { JobCaseListManager } from 'core/module/task/job/JobCaseListManager';
import type { Job } from 'core/module/task/job/Job';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobForm } from 'core/module/task/job/JobForm';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import type { Zone } from 'core/module/zone/Zone';
import { Image } from 'core/utils/camera/Image';
import type { LogBook } from 'tests/randomShifts/LogBook';
import { onScreen, type ShiftApp } from 'tests/randomShifts/ShiftApp';
import type { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

type Choose = <T>(list: readonly T[]) => T;

const [TEXT, NUMBER, PHOTO] = [7017, 7018, 7019];

/** No other form has so high a one. */
const FIRST_NUMBER = 1001;

/** What a form holds, and whether it is done with. */
interface Content {
  text?: unknown;
  /** Its path. */
  photo?: string;
  status: 'open' | 'done' | 'undone';
}

interface Step extends Content {
  /** A guard may rely on it. */
  isTold: boolean;
}

/** One form, told from all others by the number that stands in it. */
interface Form {
  user: string;
  phone: ShiftPhone;
  steps: Step[];
  /** That it is being written in. */
  app?: ShiftApp;
}

/** The forms that guards fill in, at once or bit by bit. */
export class FormBook {
  private readonly forms = new Map<unknown, Form>();

  constructor(
    private readonly name: string,
    private readonly server: DevServer,
    private readonly book: LogBook,
  ) {}

  /** He begins a form, or goes on with one, and saves it, submits it, or gives it up. */
  work(phone: ShiftPhone, zone: Zone, words: string, choose: Choose): void {
    const { app } = phone;
    const own = this.listOwn(phone, zone);
    const jobCase = choose([undefined, ...own, ...own]);
    const number = jobCase ? entry(jobCase.formCase, NUMBER).value : FIRST_NUMBER + this.forms.size;
    const form = this.forms.get(number) ?? { user: app.user!.username!, phone, steps: [] };
    const status = choose(['open', 'open', 'done', jobCase ? 'undone' : 'open'] as const);
    const step: Step = { ...(jobCase && contentOf(jobCase)), status, isTold: false };
    if (status !== 'undone') step.text = words;
    if (status !== 'undone' && choose([true, !jobCase])) step.photo = choose([undefined, `file:///${words}jpg`]);
    this.forms.set(number, form);
    form.steps.push(step);
    form.app = app;
    const job = zone.jobs!.tasks.find((one) => (one as Job).form) as Job;
    const work = status === 'undone' ? giveUp(app, jobCase!, words) : write(app, { job, jobCase }, number, step);
    this.book.noteTry(app, words, ({ body }) => body.includes(`"${words}"`));
    void this.book.isPromised(app, work).then((isTold) => {
      step.isTold = isTold;
      form.app = undefined;
    });
  }

  /** Who comes back to a site finds his forms there as he left them. */
  checkPhone(phone: ShiftPhone, zone: Zone): void {
    const shown = (zone.jobs?.cases ?? []) as JobCase[];
    for (const [number, form] of this.forms) {
      const possible = possibleIn(form);
      const isOpen = possible.length && possible.every(({ status }) => status === 'open');
      if (!isOpen || !isOf(form, phone)) continue;
      const found = shown.filter(({ formCase }) => entry(formCase, NUMBER).value === number);
      this.expectOneOf(possible, found.map(contentOf), `form ${String(number)} of ${form.user} on the phone`);
    }
  }

  /** In the morning, when everything has arrived. */
  check(): void {
    const { jobCases } = this.server.company;
    for (const [number, form] of this.forms) {
      const contents = jobCases.flatMap(({ status, formCase }): Content[] => {
        const value = (fieldId: number) => formCase?.fields.find((one) => one.fieldId === fieldId);
        if (value(NUMBER)?.value !== number) return [];
        return [{ status, text: value(TEXT)?.value, photo: value(PHOTO)?.photo?.content.toString() }];
      });
      this.expectOneOf(possibleIn(form), contents, `form ${String(number)} of ${form.user} at the server`);
    }
  }

  private listOwn(phone: ShiftPhone, zone: Zone): JobCase[] {
    return ((zone.jobs?.cases ?? []) as JobCase[]).filter(({ formCase }) => {
      const form = this.forms.get(entry(formCase, NUMBER).value);
      // One that he has tried to close may be closed, although the app died before it could tell him.
      return form && isOf(form, phone) && form.app !== phone.app && form.steps.at(-1)!.status === 'open';
    });
  }

  /** A lost reply may have left a second one at the server. */
  private expectOneOf(possible: Step[], contents: Content[], what: string): void {
    if (!possible.length) return;
    const isOneOf = (key: keyof Content, one: Content) => possible.some((step) => step[key] === one[key]);
    // What stands in one that was given up is of no use to anybody.
    const fits = (one: Content) =>
      isOneOf('status', one) && (one.status === 'undone' || (isOneOf('text', one) && isOneOf('photo', one)));
    expect(
      contents.some(fits),
      `${this.name}: ${what} is ${JSON.stringify(contents)}, not ${JSON.stringify(possible)}`,
    ).toBe(true);
  }
}

/** Elsewhere, and for others, it may be older. */
function isOf({ user, phone }: Form, other: ShiftPhone): boolean {
  return phone === other && user === other.app.user?.username;
}

/** What he was told last, or one of the later steps, which may have got through all the same. */
function possibleIn({ steps }: Form): Step[] {
  const told = steps.map(({ isTold }) => isTold).lastIndexOf(true);
  return told < 0 ? [] : steps.slice(told);
}

function entry(formCase: JobCase['formCase'], fieldId: number) {
  return formCase!.fieldCases!.find(({ field }) => field?.id === fieldId)!;
}

function contentOf({ formCase }: JobCase): Content {
  return { text: entry(formCase, TEXT).value, photo: photoIn(formCase), status: 'open' };
}

/** Its path; the server sends back the content, which is the same here. */
function photoIn(formCase: JobCase['formCase']): string | undefined {
  const { value } = entry(formCase, PHOTO);
  if (!(value instanceof Image)) return undefined;
  return value.path ?? atob(value.base64!.split('base64,')[1]);
}

/** False when it turns out that an earlier one was saved after all. */
async function write(
  app: ShiftApp,
  { job, jobCase }: { job: Job; jobCase?: JobCase },
  number: unknown,
  { text, photo, status }: Step,
): Promise<boolean> {
  const screen = onScreen(app, JobForm);
  const enter = (fieldId: number, value: unknown) => {
    const fieldCase = entry(screen.formCase, fieldId);
    fieldCase.answer(value as FormValue | undefined);
    screen.update(fieldCase);
  };
  screen.open({ job, jobCase }, false);
  if (screen.isDraft && (await screen.findSent())) return false;
  enter(NUMBER, number);
  enter(TEXT, text);
  if (photoIn(screen.formCase) !== photo) enter(PHOTO, photo && new Image({ path: photo }));
  const told = await (status === 'open' ? screen.pause() : screen.submit());
  screen.close();
  return !!told;
}

async function giveUp(app: ShiftApp, jobCase: JobCase, notes: string): Promise<void> {
  jobCase.aborted = new TaskCaseAbortMessage({ reason: 'Keine Zeit', notes });
  await app.get(JobCaseDAO).abortCase(jobCase);
  app.get(JobCaseListManager).remove(jobCase);
}
