/*
 * Follows one unsent answer through a closed screen, a logout and the sending. The screen is real,
 * while the stores of comments, memos and users are small substitutes. The draft must survive
 * until the comment has been taken over, and must not come back afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { Comment } from 'core/module/comments/Comment';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { MemoComments } from 'core/module/memos/ui/memo/MemoComments';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';

it('An answer to a comment waits for its author until he sends it, also when his session ends', async () => {
  localStorage.clear();
  Element.prototype.scrollIntoView = () => undefined; // missing in tests
  let queue!: () => void;
  // Stays pending until the test calls queue, which stands for the moment when the comment is
  // taken over.
  const comment = vi.fn(() => new Promise<void>((resolve) => (queue = resolve)));
  TestBed.configureTestingModule({
    providers: [
      { provide: CommentDAO, useValue: { comment } },
      { provide: MemoDAO, useValue: { threadOf: ({ id }: Memo) => ({ route: `memo/${id}` }) } },
      { provide: UserDAO, useValue: { getCurrent: () => new User({ id: 101 }) } },
    ],
  });
  const open = async () => {
    // New objects on each opening: the draft has to find its comment again without relying on the
    // same object.
    const comments = [1, 2].map((id) => new Comment({ id, message: `${id}` })); // as the server sends them
    const screen = TestBed.createComponent(MemoComments);
    screen.componentRef.setInput('memo', new Memo({ id: 7, comments }));
    const element = screen.nativeElement as HTMLElement;
    // Gives one value for each thread: undefined without a form, an empty string for an empty one.
    const refresh = async () => {
      screen.detectChanges();
      await screen.whenStable();
      return [...element.querySelectorAll('.thread')].map((thread) => thread.querySelector('textarea')?.value);
    };
    await refresh();
    return { screen, element, comments, refresh };
  };
  const logInAnew = () => {
    // RESET_APP clears the drafts in memory, so what is found later must have been kept elsewhere.
    for (const end of ['BEFORE_LOGOUT', 'RESET_APP'] as const) TestBed.inject(HookService).execute(end);
  };

  const { screen, element, comments, refresh } = await open();
  screen.componentInstance.write(comments[1]);
  expect(await refresh()).toEqual([undefined, '']);
  const field = element.querySelector('textarea')!;
  field.value = 'The gate';
  // Setting the value from code raises no event, and the form would not notice the text.
  field.dispatchEvent(new Event('input'));
  // The form is gone before the session ends, so the draft cannot depend on it.
  screen.destroy();
  logInAnew();

  const later = await open();
  expect(await later.refresh()).toEqual([undefined, 'The gate']);
  later.element.querySelector('form')!.dispatchEvent(new Event('submit'));
  // The answer goes to the comment object of the present screen, not to that of the destroyed one.
  expect(comment).toHaveBeenCalledWith('The gate', { route: 'memo/7' }, later.comments[1]);
  // The form closes at once, while the sending is still pending.
  expect(await later.refresh()).toEqual([undefined, undefined]);
  expect(JSON.stringify(localStorage)).toContain('The gate'); // an app that dies now has it still
  queue();
  // Once the comment is taken over, the stored copy has to go.
  await vi.waitFor(() => expect(JSON.stringify(localStorage)).not.toContain('The gate'));
  later.screen.destroy();
  logInAnew();
  // Neither form nor text returns after another login, or the answer could be sent twice.
  expect(await (await open()).refresh()).toEqual([undefined, undefined]);
});
