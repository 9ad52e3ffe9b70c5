import * as _ from 'core/utils/_';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Direction, ScreenParams } from 'core/utils/navigation/ScreenState';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';

/**
 * Base of the services that load a screen's data before it is entered. A step writes what it loads into the parameters,
 * which are those of the screen. Going back usually finds everything there already.
 *
 * @typeParam P the parameters of the screen
 */
export abstract class ControllerPreloader<P extends object = ScreenParams> {
  protected forward(_canceller: Promise<void>, _params: P): Promise<unknown> {
    return Promise.resolve();
  }

  protected back(_canceller: Promise<void>, _params: P): Promise<unknown> {
    return Promise.resolve();
  }

  /** A screen calls this itself, with the direction 'forward', to load its data afresh. */
  fetch(params?: P | null, options?: { direction?: Direction } | null): Promise<unknown> {
    const given = params ?? ({} as P);
    const direction = options?.direction ?? service(StateService).direction;
    readNumbers(given);
    return service(AsyncActionLocker).load(
      (canceller) => (direction === 'forward' ? this.forward(canceller, given) : this.back(canceller, given)),
      { showToastOnLostConnection: true, stopProgressOnSuccess: true, showLocalOnInternal: 'UNKNOWN_SERVER_ERROR' },
    );
  }
}

/** Ids that come from an address are texts. */
function readNumbers(params: object): void {
  const fields = params as ScreenParams;
  for (const [name, value] of Object.entries(fields)) fields[name] = _.parseInt(value);
}
