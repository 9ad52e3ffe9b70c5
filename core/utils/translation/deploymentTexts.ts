interface DeploymentTexts {
  /** Dialable: a plus sign and digits. */
  supportNumber: string;
  /** The same number as people read it. */
  supportNumberReadable: string;
  privacyPage: string;
  /** Web site with the installation file, as people type it. */
  downloadSite: string;
  /** Lines of the credits, one for each web site that the app's sounds come from. */
  soundSources: string;
}

const support = { supportNumber: '+493023125000', supportNumberReadable: '+49 (0) 30 23125 000' };
const downloadSite = 'www.example.com/app';
const soundSites = ['sounds.example.com', 'alarms.example.org'];

/** One line for each source of sounds, as the credits show them. */
const soundSources = (soundsFrom: string) => soundSites.map((site) => `- ${soundsFrom} ${site}<br>`).join('');

/** What a deployment sets for itself and the texts only quote, by language. */
export const deploymentTexts = {
  de_de: {
    ...support,
    privacyPage: 'https://www.example.com/de/privacy',
    downloadSite,
    soundSources: soundSources('Töne von'),
  },
  en_us: {
    ...support,
    privacyPage: 'https://www.example.com/en/privacy',
    downloadSite,
    soundSources: soundSources('sounds from'),
  },
  fr_fr: {
    supportNumber: '+33199001234',
    supportNumberReadable: '+33 (0) 1 99 00 12 34',
    privacyPage: 'https://www.example.com/fr/privacy',
    downloadSite,
    soundSources: soundSources('sons du site'),
  },
  pl_pl: {
    ...support,
    privacyPage: 'https://www.example.com/pl/privacy',
    downloadSite,
    soundSources: soundSources('dźwięków ze strony'),
  },
} satisfies Record<string, DeploymentTexts>;
