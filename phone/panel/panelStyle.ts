/**
 * Styles the desk page: .place takes the width that the panel leaves and centres the iframe in it.
 * The iframe is 844px high or the window height less 32px, whichever is smaller: a window of 800px
 * gives 768px and leaves 16px above and below for the 8px outline. The light-dark() pairs follow
 * the user's scheme only because :root allows both. At 700px and below the panel vanishes and the
 * iframe fills the window; this limit equals PHONE_WIDTH_PX in showFrame.ts, so the two must
 * change together. Both ul and .message rely on :empty, so even a blank text inside counts as
 * content.
 */
export const panelStyle = `
  * { box-sizing: border-box; }
  :root { color-scheme: light dark; --text: light-dark(#1b2329, #e6eaee); --muted: light-dark(#586470, #a9b4be);
    --line: light-dark(#d5dce1, #2a3138); --control: light-dark(#f0f3f5, #2a3138); --edge: light-dark(#8b98a3, #5f6b76);
    --accent: light-dark(#1f6fb0, #7fb7e6); }
  html, body { height: 100%; margin: 0; }
  body { display: flex; background: light-dark(#e4e9ec, #0f1317); color: var(--text); font: 14px/1.4 system-ui, sans-serif; }
  .place { flex: 1; display: grid; place-items: center; min-width: 0; }
  iframe { width: 390px; height: min(844px, calc(100vh - 32px)); border: 0; border-radius: 28px;
    outline: 8px solid #2a3138; background: #fff; }
  .panel { display: flex; flex: none; flex-direction: column; overflow-y: auto; background: light-dark(#fff, #171c21); }
  .columns { flex: none; width: 320px; padding: 4px 20px 16px; column-gap: 40px; }
  section { display: flex; flex-wrap: wrap; gap: 6px; padding: 12px 0; border-bottom: 1px solid var(--line); }
  section:last-child { border: 0; }
  h2 { width: 100%; margin: 0 0 2px; font-size: 13px; font-weight: 600; color: var(--muted); }
  label { display: flex; width: 100%; align-items: center; justify-content: space-between; gap: 12px; min-height: 30px; }
  label > span::first-letter { text-transform: uppercase; }
  .field { display: flex; flex-wrap: wrap; gap: 6px; width: 100%; }
  .field label { flex: 1 0 215px; width: auto; }
  .field label > span { flex: 0 0 58px; }
  .actions { display: flex; gap: 6px; margin-left: auto; }
  ul { max-width: 180px; margin: 0; padding: 0; list-style: none; text-align: right; overflow-wrap: anywhere; }
  ul:empty::after { content: 'none'; color: var(--muted); }
  input:not([type]), select, button { font: inherit; color: inherit; background: var(--control);
    border: 1px solid var(--edge); border-radius: 6px; min-height: 30px; padding: 2px 8px; }
  input:not([type]) { flex: 1; width: 0; }
  input[type='checkbox'] { width: 20px; height: 20px; margin: 0; accent-color: var(--accent); }
  button { cursor: pointer; }
  button:hover { border-color: var(--accent); }
  :focus-visible { outline: 2px solid var(--accent); outline-offset: 1px; }
  .message { position: sticky; bottom: 0; margin: auto 0 0; padding: 10px 20px; background: light-dark(#b3261e, #8c1d18); color: #fff; }
  .message:empty { display: none; }
  @media (min-width: 1150px) {
    .columns { width: 640px; columns: 2; }
    .next-column { break-before: column; }
  }
  @media (max-width: 700px) {
    .panel { display: none; }
    iframe { width: 100vw; height: 100vh; border-radius: 0; outline: 0; }
  }
`;
