// Lets the web view fetch and read the packaged scripts while the phone's bridge is still being built: the app starts
// noticeably earlier. The start-up loader then adds them at the same addresses.
(function () {
  'use strict';

  window.START_TIME = Date.now();

  function fetchAhead(address, kind) {
    var link = document.createElement('link');
    link.rel = 'preload';
    link.as = kind;
    if (kind === 'fetch') link.crossOrigin = 'anonymous';
    link.href = address;
    document.head.appendChild(link);
  }

  var stored;
  try {
    stored = JSON.parse(localStorage.getItem('manifest'));
  } catch (error) {
    // The loader takes the packaged set, too.
  }
  if (stored && stored.root !== './') return; // an installed update starts, which can be read only with the bridge
  if (!stored) fetchAhead('manifest.json', 'fetch');
  document.currentScript.dataset.scripts.split(' ').forEach(function (address) {
    fetchAhead(address + '?' + window.START_TIME, 'script');
  });
})();
