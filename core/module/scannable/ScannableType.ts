/** The server's names of what can be scanned. An identity card has none. */
export const ScannableType = {
  TAG: 'object.tag.nfc',
  KEY: 'key',
  KEY_RING: 'keyring',
  BEACON: 'tag.blb',
  GEO_FENCE: 'tag.gps',
} as const;
