/** Takes out of a text what somebody could log in with: it stands in addresses. */
export function maskSecrets(text: string): string {
  return text
    .replace(/(\w:\/\/)[^\s/?#@"']+@/g, '$1') // user and password
    .replace(/([?&](?:tagId|identifier)=)[^\s&"']*/g, '$1***'); // an identity card logs its owner in
}
