import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { flash, nuclear } from 'ionicons/icons';
import { DebugStorage, RememberedTag } from 'core/module/debug/DebugStorage';
import { DebugDialog, DeveloperSettings } from 'core/module/debug/dialog/DebugDialog';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import * as _ from 'core/utils/_';
import { Color } from 'core/utils/Color';
import { Config } from 'core/utils/config/Config';
import type { StageValues } from 'core/utils/config/StageConfig';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';

addIcons({ flash, nuclear });

/** The entry of the bar that leads to the developer's settings. */
@Injectable({ providedIn: 'root' })
export class DebugModal {
  private readonly config = inject(Config);
  private readonly header = inject(HeaderService);
  private readonly modals = inject(ModalService);
  private readonly storage = inject(DebugStorage);

  init(): void {
    this.header.add(
      new HeaderEntry({
        icon: 'nuclear',
        label: 'Debug',
        priority: Priority.LOWEST,
        notification: { icon: 'flash', color: Color.ENERGIZED },
        open: () => this.open(),
      }),
    );
  }

  private async open(): Promise<void> {
    if (!this.config.stage.debug) return;
    const scopeParams: DeveloperSettings = { config: await this.editableConfig(), tags: this.tags() };
    await this.modals.create({ component: DebugDialog, name: 'DebugModal', scopeParams });
  }

  /** What is stored, completed by what is in force. Editing it changes neither. */
  private async editableConfig(): Promise<StageValues> {
    const { api, dev } = this.config.stage;
    const config = (await this.storage.getWholeConfig()) ?? {};
    config.debug = true;
    config.api ??= api;
    config.dev ??= {};
    config.dev.mock ??= {};
    config.dev.mock.user ??= { ...dev.mock.user };
    return config;
  }

  /** With two that nobody knows, for scans of unknown tags. */
  private tags(): RememberedTag[] {
    const tags = this.storage.getTags() ?? [];
    if (tags.every(_.isModel)) {
      this.storage.setTags([...tags, unknownTag(1000, 'Zufall 1'), unknownTag(1001, 'Zufall 2')]);
    }
    return this.storage.getTags()!;
  }
}

function unknownTag(id: number, name: string): RememberedTag {
  return { id, name, classifier: _.randomString() };
}
