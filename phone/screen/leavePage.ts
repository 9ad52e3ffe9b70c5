/** Ends the app as the system does: its page is gone, with all that ran in it. What remains is a way to open it again. */
export function leavePage(): void {
  const page = `<!doctype html><meta name="viewport" content="width=device-width"><title>Phone</title>
    <body style="margin:0;height:100vh;display:grid;place-items:center;background:#101418;font:16px system-ui">
    <a href="${location.href.replaceAll('"', '%22')}" style="padding:16px 24px;border-radius:12px;background:#e8eaed;color:#101418;text-decoration:none">
    Open Quillmaren</a>`;
  location.replace(URL.createObjectURL(new Blob([page], { type: 'text/html' })));
}
