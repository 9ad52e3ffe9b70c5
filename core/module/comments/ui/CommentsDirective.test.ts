/*
 * Drives `CommentsDirective` through its rendered page, with real drafts but with a mocked
 * `CommentDAO`, user and confirmation. Before each test a fresh thread is shown to the guard; the
 * tests then tap, type and reload as a user would. They check which buttons appear, what reaches
 * the DAO, and that a draft survives new data, a new screen and a change of user.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { Comment } from 'core/module/comments/Comment';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { CommentsDirective } from 'core/module/comments/ui/CommentsDirective';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { HookService } from 'core/utils/HookService';
import { PopupService } from 'core/utils/popup/PopupService';
import { useLanguage } from 'core/utils/translation/translate';

const [GUARD, OFFICE] = [new User({ id: 101, lastName: 'Brandt' }), new User({ id: 102, lastName: 'Vogel' })];

describe('A thread of comments', () => {
  const comments = { comment: vi.fn(), commentEdit: vi.fn(), commentDelete: vi.fn() };
  // The answer to the confirmation, read when the popup is asked, so a test can change it halfway.
  let isSure = false;
  const reply = new Comment({ id: 3, author: OFFICE, message: 'Thanks' });
  let screen: ComponentFixture<CommentsDirective>;
  let thread: CommentThread;
  let user: User;

  const element = () => screen.nativeElement as HTMLElement;
  const cards = () => [...element().querySelectorAll('fold-card')];
  // What the first pass starts asynchronously has settled before the second pass renders it.
  const refresh = async () => {
    screen.detectChanges();
    await screen.whenStable();
    screen.detectChanges();
  };
  const tap = async (target: Element | null | undefined) => {
    (target as HTMLElement).click();
    await refresh();
  };
  const buttons = (card: Element) => [...card.querySelectorAll('ion-button')].map((one) => one.textContent.trim());
  const press = (card: Element, text: string) =>
    tap([...card.querySelectorAll('ion-button')].find((one) => one.textContent.trim() === text));
  // Setting `value` from code fires no event, so the form would not notice the text without the
  // `input` event.
  const write = async (text: string) => {
    const field = element().querySelector('textarea')!;
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await refresh();
  };
  // Makes new objects with the same ids, as a reload from the server may do. Only `reply` stays
  // the same object.
  const load = () => {
    thread.owner.comments = [
      new Comment({ id: 1, author: OFFICE, message: 'Open?' }),
      new Comment({ id: 2, author: GUARD, message: 'Locked', replies: [reply] }),
    ];
  };

  const show = async () => {
    screen = TestBed.createComponent(CommentsDirective);
    screen.componentRef.setInput('thread', thread);
    await refresh();
  };

  beforeEach(async () => {
    vi.clearAllMocks();
    // All tests use the same route and ids, so a draft left behind would open a form in the next
    // one.
    localStorage.clear();
    user = GUARD;
    registerIcons();
    useLanguage('en_us');
    TestBed.configureTestingModule({
      providers: [
        { provide: CommentDAO, useValue: comments },
        { provide: UserDAO, useValue: { getCurrent: () => user } },
        { provide: PopupService, useValue: { confirm: () => Promise.resolve(isSure) } },
      ],
    });
    thread = { route: 'case/7', owner: new Comment(), session: { updateModel: () => Promise.resolve() } };
    load();
    await show();
  });

  it('lets everybody answer a comment, and only its author change it', async () => {
    // The cards follow the page: comment 1 of the office, comment 2 of the guard, then the
    // office's answer to it.
    const [foreign, own, answered] = cards();
    await tap(foreign.querySelector('button'));
    expect(buttons(foreign)).toEqual(['Comment']);
    await tap(own.querySelector('button'));
    // Only one comment is selected at a time, so opening the second card has folded the first.
    expect([buttons(foreign), buttons(own)]).toEqual([[], ['Comment', 'Edit', 'Delete']]);
    expect(answered.querySelector('button')).toBeNull();

    // `isSure` is still false here: a declined confirmation must not reach the DAO.
    await press(own, 'Delete');
    expect(comments.commentDelete).not.toHaveBeenCalled();
    isSure = true;
    await press(own, 'Delete');
    // The comment stands directly in the thread, hence no parent.
    expect(comments.commentDelete).toHaveBeenCalledWith(thread, thread.owner.comments![1], undefined);
  });

  it('keeps what is being written while it is loaded again, and sends it without blanks around it', async () => {
    await tap(cards()[0].querySelector('button'));
    await press(cards()[0], 'Comment');
    const field = element().querySelector('textarea');
    await write('  ');
    expect(element().querySelector<HTMLElement & { disabled: boolean }>('[type=submit]')!.disabled).toBe(true);
    await write(' Closed \n');
    load();
    // Moves the answered comment from index 0 to 1, so the form has to follow its id and not its
    // place.
    thread.owner.comments!.unshift(new Comment({ id: 4, author: OFFICE, message: 'Earlier' }));
    await refresh();
    // The very same element, not just an equal one: a rebuilt field would lose focus and cursor.
    expect(element().querySelector('textarea')).toBe(field);
    element().querySelector('form')!.dispatchEvent(new Event('submit'));
    // The parent is the reloaded object at index 1, not the one that was tapped.
    expect(comments.comment.mock.calls).toEqual([['Closed', thread, thread.owner.comments![1]]]);
  });

  it('keeps a text that was not sent when another tab is opened or the session ends, for its author only', async () => {
    // A new screen is needed each time because the directive reads the user only when it is
    // created. The drafts outlive it, as their service belongs to the root injector.
    const written = async () => {
      screen.destroy();
      await show();
      return [...element().querySelectorAll('textarea')].map(({ value }) => value);
    };
    await tap(cards()[0].querySelector('button'));
    await press(cards()[0], 'Comment');
    await write('The gate');
    expect(await written()).toEqual(['The gate']);

    const hooks = TestBed.inject(HookService);
    for (const next of [OFFICE, GUARD]) {
      // The order matters: BEFORE_LOGOUT stores the drafts, RESET_APP then empties them in memory.
      // The other way round there would be nothing left to store.
      for (const end of ['BEFORE_LOGOUT', 'RESET_APP'] as const) hooks.execute(end);
      user = next;
      // The office finds no form at all; the guard, back again, gets his text from the storage.
      expect(await written()).toEqual(next === GUARD ? ['The gate'] : []);
    }
  });
});
