import type { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Log } from 'core/utils/log/Log';
import type { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { service } from 'core/utils/service';

/** Checks the conditions of a group, one after the other, and tells whether all are met. */
export async function checkGroup(group: DependencyGroup, platform: Platform): Promise<boolean> {
  let failed: Dependency | undefined;
  for (const dependency of group.dependencies) {
    if (dependency.iosOnly && platform.isAndroid) continue;
    if (dependency.androidOnly && platform.isIOS) continue;

    try {
      dependency.resolved = await isMet(dependency, group);
    } catch (error) {
      report(error);
      // Nothing is known about the phone: whoever was told of this condition still is, and nobody else.
      if (dependency === group.failedDependency) failed ??= dependency;
      continue;
    }
    if (dependency.resolved) continue;
    if (!dependency.watch) group.blocked = true;
    failed ??= dependency;
  }
  if (!!group.failedDependency !== !!failed) tell(group, !failed);
  group.failedDependency = failed;
  return !failed;
}

async function isMet({ check, resolved, skipOnResolve }: Dependency, group: DependencyGroup): Promise<boolean> {
  if (group.blocked) return false;
  if (resolved && skipOnResolve) return true;
  return (await check?.()) === true;
}

function tell({ onChange }: DependencyGroup, passes: boolean): void {
  try {
    onChange?.(passes);
  } catch (error) {
    report(error);
  }
}

/** A silent phone is in the log already. */
function report(error: unknown): void {
  if (error !== NO_ANSWER) service(Log).error('Dependency check failed', error);
}
