// The start-up loader: decides which set of the app's files is loaded, the packaged one or an installed update, and
// falls back to the packaged one when an update does not start. It runs before anything of the app exists.
(function () {
  'use strict';

  var STORED_MANIFEST = 'manifest';
  /** Tells the updates which set was taken back, and when. */
  var FAILED_MANIFEST = 'manifestFailed';
  /** How long an installed update has tried to start, in milliseconds. */
  var TRIED = 'manifestTried';
  var PACKAGED_MANIFEST = 'manifest.json';
  var PACKAGE_ROOT = './';
  var START_LIMIT_MS = 15000;
  var SHORTEST_LIMIT_MS = 5000;
  var GUARD_STEP_MS = 500;
  /** Behind every address, so that the web view never serves a cached copy of an earlier set. */
  var startTime = window.START_TIME || Date.now();

  /** GET of a JSON file. Credentials in front of the host are sent as basic authorization, not as part of the URL. */
  function getJson(url) {
    var succeed, fail, settled;
    var request = new XMLHttpRequest();
    var credentials = (/^[a-z]+:\/\/([^/@]+)@/i.exec(url) || [])[1];
    var withLogin = credentials && credentials.length > 10;

    request.open('GET', withLogin ? url.replace(credentials + '@', '') : url, true);
    if (withLogin) {
      request.withCredentials = true;
      request.setRequestHeader('Authorization', 'Basic ' + btoa(credentials));
    }
    request.onreadystatechange = function () {
      if (request.readyState !== 4) return;
      try {
        // Local files report the status 0.
        if (request.status !== 200 && request.status !== 0) throw new Error('Status: ' + request.status);
        settled = { value: JSON.parse(request.responseText) };
      } catch (error) {
        settled = { error: error };
      }
      tell();
    };
    request.send();

    function tell() {
      if (!settled) return;
      if (settled.error) {
        if (fail) fail(settled.error);
      } else if (succeed) succeed(settled.value);
    }

    return {
      then: function (onSuccess, onFailure) {
        succeed = onSuccess;
        fail = onFailure;
        tell();
      },
    };
  }

  /** Runs the callback when the platform's bridge is ready. It runs a late listener at once. */
  function whenBridgeIsReady(callback) {
    document.addEventListener('deviceready', callback, false);
  }

  /** Files outside the package are served by the web view under the page's own origin. */
  function webViewAddress(address) {
    return address.replace(/^file:\/\//, location.origin + '/_app_file_');
  }

  function isScript(address) {
    return /\.js$/.test(address);
  }

  function addToPage(address) {
    var element = document.createElement(isScript(address) ? 'script' : 'link');
    console.log('Bootstrapping: ' + address);
    if (isScript(address)) {
      element.type = 'text/javascript';
      element.charset = 'utf-8';
      element.async = false;
      element.src = address + '?' + startTime;
    } else {
      element.rel = 'stylesheet';
      element.href = address + '?' + startTime;
    }
    document.head.appendChild(element);
  }

  /** A full storage must not keep the guard from its work. */
  function remember(key, value) {
    try {
      localStorage.setItem(key, JSON.stringify(value));
    } catch (error) {
      console.warn(key + ' could not be stored: ' + error);
    }
  }

  /** The next start takes the packaged files. */
  function takeBack(manifest) {
    console.warn('The start was not confirmed. The packaged manifest is restored.');
    if (manifest.root !== PACKAGE_ROOT) remember(FAILED_MANIFEST, { version: manifest.version, time: Date.now() });
    localStorage.removeItem(TRIED);
    localStorage.removeItem(STORED_MANIFEST);
    location.reload();
  }

  /**
   * Counted while the page runs: one that has slept in the background gets its time anew. Whoever closes an update that
   * hangs and opens the app again goes on waiting where he was. False when the update has had its time already.
   */
  function guardStart(manifest, timeout) {
    var isUpdate = manifest.root !== PACKAGE_ROOT;
    var tried = (isUpdate && Number(localStorage.getItem(TRIED))) || 0;
    if (tried >= timeout) {
      takeBack(manifest);
      return false;
    }
    // An update that freezes the page lets nobody count.
    if (isUpdate) remember(TRIED, tried + SHORTEST_LIMIT_MS);

    var left = Math.max(timeout - tried, SHORTEST_LIMIT_MS);
    var watch = setInterval(function () {
      left -= GUARD_STEP_MS;
      tried += GUARD_STEP_MS;
      if (!window.BOOTSTRAP_OK && left > 0) return isUpdate && remember(TRIED, tried);
      clearInterval(watch);
      if (window.BOOTSTRAP_OK) localStorage.removeItem(TRIED);
      else takeBack(manifest);
    }, GUARD_STEP_MS);
    document.addEventListener(
      'resume',
      function () {
        left = timeout;
      },
      false,
    );
    return true;
  }

  function loadManifest(manifest, fromLocalStorage, timeout) {
    manifest.root = (manifest.root || PACKAGE_ROOT).replace(/\/?$/, '/');
    if (fromLocalStorage && !guardStart(manifest, timeout)) return;
    if (!manifest.load) {
      console.error('Manifest has nothing to load (manifest.load is empty).');
      return;
    }
    var load = manifest.load.slice();

    if (!fromLocalStorage) remember(STORED_MANIFEST, manifest);

    function loadEntries() {
      load.filter(Boolean).forEach(function (entry) {
        addToPage(webViewAddress(manifest.root + entry.replace(/^\//, '')));
      });
    }

    // The app's scripts wait for the bridge themselves; only files outside the package cannot be read before.
    if (!window.cordova || manifest.root === PACKAGE_ROOT) loadEntries();
    else whenBridgeIsReady(loadEntries);
  }

  function loadFromFile() {
    getJson(PACKAGED_MANIFEST).then(
      function (manifest) {
        loadManifest(manifest, false);
      },
      function (error) {
        console.error('Could not load ' + PACKAGED_MANIFEST + ': ' + error);
      },
    );
  }

  /** A stored manifest that cannot be read counts as absent: otherwise the app would never start again. */
  function readStoredManifest() {
    try {
      var stored = JSON.parse(localStorage.getItem(STORED_MANIFEST));
      return stored && typeof stored === 'object' ? stored : null;
    } catch (error) {
      console.warn('The stored manifest is damaged: ' + error);
      return null;
    }
  }

  var stored = readStoredManifest();
  if (!stored || !window.cordova) {
    loadFromFile();
  } else if (stored.root === PACKAGE_ROOT) {
    loadManifest(stored, true, START_LIMIT_MS);
  } else {
    whenBridgeIsReady(function () {
      window.resolveLocalFileSystemURL(
        stored.root,
        function () {
          loadManifest(stored, true, START_LIMIT_MS);
        },
        loadFromFile,
      );
    });
  }
})();
