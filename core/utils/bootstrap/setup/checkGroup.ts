import type { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import type { Platform } from 'core/utils/platform/Platform';

/**
 * Checks the conditions of a group, one after the other. `onFailure` hears of the first one that is not met at once,
 * because a later check may throw.
 */
export async function checkGroup(group: DependencyGroup, platform: Platform, onFailure: () => void): Promise<void> {
  let failed: Dependency | undefined;
  for (const dependency of group.dependencies) {
    if (dependency.iosOnly && platform.isAndroid) continue;
    if (dependency.androidOnly && platform.isIOS) continue;

    dependency.resolved = await isMet(dependency, group);
    if (dependency.resolved) continue;
    if (!dependency.watch) group.blocked = true;
    if (!failed) onFailure();
    failed ??= dependency;
  }
  if (!!group.failedDependency !== !!failed) group.onChange?.(!failed);
  group.failedDependency = failed;
}

async function isMet({ check, resolved, skipOnResolve }: Dependency, group: DependencyGroup): Promise<boolean> {
  if (group.blocked) return false;
  if (resolved && skipOnResolve) return true;
  return (await check?.()) === true;
}
