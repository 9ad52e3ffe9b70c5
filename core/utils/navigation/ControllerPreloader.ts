import { Type } from '@angular/core';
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

/** The preload step of a screen whose data a preloader loads. */
export function preloadWith(preloader: Type<ControllerPreloader<never>>): (params: ScreenParams) => Promise<unknown> {
  return (params) => service(preloader).fetch(params as never);
}

/** Ids that come from an address are texts. */
function readNumbers(params: object): void {
  for (const [name, value] of Object.entries(params) as [string, unknown][]) {
    const isNumeric = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '');
    if (isNumeric && Number.isFinite(Number(value))) Object.assign(params, { [name]: parseInt(String(value), 10) });
  }
}
