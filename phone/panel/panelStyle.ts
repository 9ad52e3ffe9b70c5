export const panelStyle = `
  * { box-sizing: border-box; }
  html, body { height: 100%; margin: 0; }
  body { display: flex; background: #0f1317; color: #e6eaee; font: 14px/1.4 system-ui, sans-serif; color-scheme: dark; }
  .place { flex: 1; display: grid; place-items: center; min-width: 0; }
  iframe { width: 390px; height: min(844px, calc(100vh - 32px)); border: 0; border-radius: 28px;
    outline: 8px solid #2a3138; background: #fff; }
  .panel { width: 320px; flex: none; overflow-y: auto; padding: 8px 16px 24px; background: #171c21; }
  section { display: flex; flex-wrap: wrap; gap: 6px; padding: 12px 0; border-bottom: 1px solid #2a3138; }
  h2 { width: 100%; margin: 0 0 2px; font-size: 13px; font-weight: 600; color: #a9b4be; }
  label { display: flex; width: 100%; align-items: center; justify-content: space-between; gap: 12px; min-height: 30px; }
  .field { display: flex; flex-wrap: wrap; gap: 6px; width: 100%; }
  ul { max-width: 200px; margin: 0; padding: 0; list-style: none; text-align: right; overflow-wrap: anywhere; }
  input:not([type]), select, button { font: inherit; color: inherit; background: #2a3138; border: 1px solid #47515b;
    border-radius: 6px; min-height: 30px; padding: 2px 10px; }
  input:not([type]) { width: 190px; }
  input[type='checkbox'] { width: 20px; height: 20px; accent-color: #7fb7e6; }
  button { cursor: pointer; }
  button:hover { background: #38424b; }
  :focus-visible { outline: 2px solid #9ecbff; outline-offset: 1px; }
  .message { min-height: 20px; margin: 8px 0 0; color: #ffb4a8; }
  @media (max-width: 700px) {
    .panel { display: none; }
    iframe { width: 100vw; height: 100vh; border-radius: 0; outline: 0; }
  }
`;
